/*
 * Stores the choices of an enum parameter as XML and reads them back. Each choice becomes an
 * element below `Enum`: its name is the tag, its display text an attribute and its number the
 * content. Both directions run inside `answering`, which turns exceptions into an HRESULT.
 */
#include "properties/ParameterEnumXml.h"

template <class Work>
static HRESULT answering(Work&& work) {
    try {
        work();
        return S_OK;
    } catch (const _com_error& error) {
        return error.Error();
    } catch (const std::bad_alloc&) {
        return E_OUTOFMEMORY;
    } catch (...) {
        return E_FAIL;
    }
}

HRESULT writeXml(const VyreParameterEnum& choices, XmlNode parent) {
    // Without choices there is no `Enum` element, and `readXml` treats its absence as success.
    if (choices.entries().empty()) return S_OK;
    return answering([&] {
        XmlDocument document = parent.ownerDocument();
        XmlNode list = addXmlElement(document, parent, u"Enum");
        for (const auto& [name, displayText, value] : choices.entries()) {
            XmlNode choice = addXmlElement(document, list, name);
            choice.setAttribute(u"DisplayName", displayText);
            CString number;
            number.Format(u"%d", value);
            choice.setText(number);
        }
    });
}

static OwnedVariant converted(const VARIANT& value, VARTYPE type) {
    OwnedVariant result;
    checkResult(VariantChangeType(result.out(), &value, 0, type));
    return result;
}

HRESULT readXml(VyreParameterEnum& choices, const XmlNode& parent) {
    return answering([&] {
        const XmlNode list = parent.selectSingleNode(u"Enum");
        if (!list) return;
        for (XmlNode choice = list.firstChild(); choice && choice.isElement(); choice = choice.nextSibling()) {
            const OwnedVariant displayText = converted(*choice.getAttribute(u"DisplayName"), VT_BSTR);
            const OwnedVariant value = converted(*choice.typedValue(), VT_I4);
            // Choices are added one at a time, so those before a failing one stay in `choices`.
            choices.add(choice.name(), viewOfBstr(displayText->bstrVal), value->lVal);
        }
    });
}
