#include "platform/xml/TestDocument.h"

namespace {

class Dom : public DomTest {};

TEST_F(Dom, KeepsTheTextButForWhiteSpaceBetweenTags) {
    const IXMLDOMDocument2Ptr document = Load(
        L"<?xml version='1.0' encoding='utf-16'?>\t\t <F:a  y='2'\n x='1' xmlns:F='u'>\r\n\t<b> t "
        L"</b>\t<c></c><!--n--> "
        L"<![CDATA[ <&]]></F:a>\n");
    EXPECT_EQ(Xml(document),
              "<?xml version=\"1.0\"?><F:a y=\"2\" x=\"1\" xmlns:F=\"u\"><b> t </b><c/><!--n--><![CDATA[ "
              "<&]]></F:a>");
    EXPECT_EQ(document->GetdocumentElement()->GetchildNodes()->Getlength(), 4);
    EXPECT_EQ(document->GetparseError()->GeterrorCode(), 0);
}

}  // namespace
