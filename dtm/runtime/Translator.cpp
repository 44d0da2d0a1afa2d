#include "dtm/runtime/Translator.h"

#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/LanguageSupport.h"

void CTranslator::TranslateAttributeValues(IXMLDOMNode* node) {
    if (!node) throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidArgument);
    const IXMLDOMNodeListPtr attributes = node->selectNodes(L"//@*");
    while (const IXMLDOMNodePtr attribute = attributes->nextNode()) {
        const std::wstring value = _bstr_t(attribute->GetnodeValue()).str();
        if (value.size() >= 2 && value.starts_with(L'{') && value.ends_with(L'}')) {
            const std::wstring text = TranslateText(value.substr(1, value.size() - 2));
            attribute->PutnodeValue(_variant_t(text.c_str()));
        }
    }
}
