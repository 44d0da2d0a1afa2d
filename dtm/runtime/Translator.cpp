#include "dtm/runtime/Translator.h"

#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/LanguageSupport.h"

void CTranslator::TranslateAttributeValues(IXMLDOMNode* node, Scope scope) {
    if (!node) throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidArgument);
    const IXMLDOMNodeListPtr attributes = node->selectNodes(L"//@*");
    while (const IXMLDOMNodePtr attribute = attributes->nextNode()) {
        const std::wstring value = _bstr_t(attribute->GetnodeValue()).str();
        if (value.size() >= 2 && value.starts_with(L'{') && value.ends_with(L'}')) {
            const std::wstring key = value.substr(1, value.size() - 2);
            if (scope == KnownKeys && !GetLanguageSupport().FindText(key)) continue;
            attribute->PutnodeValue(_variant_t(TranslateText(key).c_str()));
        }
    }
}
