#include "assoc/VyreRondalScriptParam.h"

#include "Utils/ResourceTexts.h"
#include "Utils/VyreFreeList.h"
#include "assoc/ScriptTexts.h"
#include "attributes/IVyreAttributeBin.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbObject.h"
#include "geometry/OxGeContext.h"
#include "resources/KivResMgr.h"
#include "text/Numbers.h"

using Param = VyreRondalScriptParam;
using References = std::vector<KivObjectReference>;

VYRE_POOLED_CLASS(Param, 64)

static References referencesTo(const std::vector<OxDbObjectId>& ids) {
    return References(ids.begin(), ids.end());
}

Param::VyreRondalScriptParam(const std::vector<OxDbObjectId>& value) : VyreRondalScriptParam(referencesTo(value)) {}

bool Param::setValue(const std::vector<OxDbObjectId>& value) {
    return store(std::optional(referencesTo(value)));
}

void Param::setKind(Kind kind) {
    if (kind == this->kind()) return;
    setBits<0, 4>(kind);
    switch (kind) {
        case kBool:
            value_ = false;
            break;
        case kInt:
            value_ = std::int32_t{0};
            break;
        case kDouble:
            value_ = 0.0;
            break;
        case kText:
            value_ = CString();
            break;
        case kObject:
            value_ = OxDbObjectId();
            break;
        case kPoint:
            value_ = std::optional<OxGePoint3d>();
            break;
        case kObjectList:
            value_ = std::optional<References>();
            break;
        default:
            value_ = std::monostate();
    }
}

bool Param::setDisplayType(std::uint16_t type) {
    return isPresented() && setDisplayType(std::uint32_t{type});
}

bool Param::setDisplayType(std::uint32_t type) {
    displayType_ = type;
    return true;
}

// --- strings ---

void Param::setDisplayName(const CString& text) {
    displayName_ = vyreInternScriptSecondaryName(text);
}

void Param::setDescription(const CString& text) {
    description_ = vyreInternScriptDescription(text);
}

void Param::setExtraText(const CString& text) {
    extraText_ = vyreInternScriptExtraText(text);
}

CString Param::resolveResourceText(void* resourceModule) const {
    const int id = resourceModule ? toInt(displayName_) : 0;
    if (!id) return displayName_;
    const CString loaded = KivResMgr::load(resourceModule, static_cast<std::uint32_t>(id));
    return loaded.IsEmpty() ? displayName_ : loaded;
}

CString& Param::getDisplayName(CString& text, const CString& moduleFile) const {
    return text = resolveResourceTextFromFile(moduleFile, displayName_);
}

CString& Param::getDescription(CString& text, const CString& moduleFile) const {
    return text = resolveResourceTextFromFile(moduleFile, description_);
}

// --- links ---

bool Param::getLink(OxDbObjectId& object, CString& attributeName, bool& isLinked) const {
    if (!link_) return false;
    object = link_->objectId;
    attributeName = link_->attributeName;
    isLinked = link_->isLinked;
    return true;
}

void Param::setLink(const VyreRondalScriptParamLink& link) {
    link_.emplace(link).attributeName = vyreInternScriptParameterName(link.attributeName);
}

namespace {

// The parameters whose links are currently being followed. `followLink` uses this to detect links that form a cycle.
class LinkBeingRead {
public:
    explicit LinkBeingRead(const Param& param) : param_(param), outer_(innermost_) { innermost_ = this; }
    ~LinkBeingRead() { innermost_ = outer_; }
    LinkBeingRead(const LinkBeingRead&) = delete;
    LinkBeingRead& operator=(const LinkBeingRead&) = delete;

    static bool is(const Param& param) {
        const LinkBeingRead* reading = innermost_;
        while (reading && &reading->param_ != &param) reading = reading->outer_;
        return reading;
    }

private:
    const Param& param_;
    LinkBeingRead* const outer_;
    static inline LinkBeingRead* innermost_ = nullptr;
};

// Ids of the attributes from which linked values are read, for each kind of parameter. If the link has a provider and
// `ofProvider` isn't 0, the value is read from the provider; otherwise, it is read from the linked object.
constexpr struct {
    std::uint32_t ofProvider, ofObject;
} linkedAttributes[] = {{0, 0},
                        {0x0306A100, 0x03001040},
                        {0x0106A101, 0x01001041},
                        {0x0206A102, 0x02001042},
                        {0x0406A103, 0x04001043},
                        {0, 0x05001045},
                        {0, 0x08001044}};

}  // namespace

bool Param::followLink(VyreAttribute& attribute) const {
    if (!link_ || !link_->isLinked || LinkBeingRead::is(*this)) return false;
    const LinkBeingRead reading(*this);
    const auto [ofProvider, ofObject] = linkedAttributes[kind()];
    IVyreAttributeBin::Key key(link_->attributeName.GetString());
    const auto ask = [&](const IVyreAttributeBin* bin, std::uint32_t id) {
        attribute.changeAttrIdTo(id);
        // A double may be linked to an attribute of another kind, such as an expression or a number with a unit.
        return bin && bin->getAttribute(attribute, key) &&
               (kind() == kDouble || attribute.kind() == VyreAttribute::kindOf(id));
    };

    if (link_->useProvider && ofProvider) {
        key.word1 = reinterpret_cast<std::uintptr_t>(link_.get());
        return ask(link_->provider, ofProvider);
    }
    if (link_->attributeName.IsEmpty()) return false;
    const SmartObject<OxDbObject> object(link_->objectId);
    const IVyreAttributeBin* const bin = vyreGetAttributeBin(std::as_const(object).get());
    if (kind() != kObject) return ask(bin, ofObject);
    // To get an object, the key must also contain the number 6 or 7, depending on the bin. Some bins only return a
    // value for 6 after they were asked with 7, so try 6 again.
    for (const std::uint32_t way : {6, 7, 6}) {
        key.word2 = way;
        if (ask(bin, ofObject)) return true;
    }
    return false;
}

bool Param::getValue(bool& value, bool ignoreLink) const {
    if (!isKind(kBool)) return false;
    VyreAttribute linked;
    value = !ignoreLink && followLink(linked) ? linked.value<std::int32_t>() != 0 : std::get<bool>(value_);
    return true;
}

bool Param::getValue(std::int32_t& value, bool ignoreLink) const {
    if (!isKind(kInt)) return false;
    VyreAttribute linked;
    value = !ignoreLink && followLink(linked) ? linked.value<std::int32_t>() : std::get<std::int32_t>(value_);
    return true;
}

bool Param::getValue(std::uint32_t& value, bool ignoreLink) const {
    std::int32_t number = 0;
    if (!getValue(number, ignoreLink)) return false;
    value = static_cast<std::uint32_t>(number);
    return true;
}

bool Param::getValue(double& value, bool ignoreLink) const {
    if (!isKind(kDouble)) return false;
    VyreAttribute linked;
    value = !ignoreLink && followLink(linked) ? linked.getNumber() : std::get<double>(value_);
    return true;
}

bool Param::getValue(CString& value, bool ignoreLink) const {
    if (!isKind(kText)) return false;
    VyreAttribute linked;
    if (ignoreLink || !followLink(linked) || linked.getString(value)) value = std::get<CString>(value_);
    return true;
}

bool Param::getValue(OxDbObjectId& value, bool ignoreLink) const {
    if (!isKind(kObject)) return false;
    VyreAttribute linked;
    value = !ignoreLink && followLink(linked) ? linked.value<OxDbObjectId>() : std::get<OxDbObjectId>(value_);
    return true;
}

bool Param::getValue(OxGePoint3d& value, bool ignoreLink) const {
    if (!isKind(kPoint)) return false;
    VyreAttribute linked;
    if (!ignoreLink && followLink(linked)) {
        value = linked.value<OxGePoint3d>();
        return true;
    }
    const auto& stored = std::get<std::optional<OxGePoint3d>>(value_);
    if (stored) value = *stored;
    return stored.has_value();
}

bool Param::getValue(References& value) const {
    const auto* const stored = std::get_if<std::optional<References>>(&value_);
    if (!stored || !*stored) return false;
    value = **stored;
    return true;
}

bool Param::getValue(std::vector<OxDbObjectId>& value) const {
    References references;
    if (!getValue(references)) return false;
    for (const KivObjectReference& reference : references) value.push_back(reference.objectId());
    return true;
}

// --- comparison ---

template <class T>
static T shownValue(const Param& param) {
    T value{};
    param.getValue(value);
    return value;
}

static bool sameShownValue(const Param& a, const Param& b) {
    switch (a.kind()) {
        case Param::kBool:
            return shownValue<bool>(a) == shownValue<bool>(b);
        case Param::kInt:
            return shownValue<std::int32_t>(a) == shownValue<std::int32_t>(b);
        case Param::kDouble: {
            const double first = shownValue<double>(a), second = shownValue<double>(b);
            return !(first < second) && !(first > second);  // neither is greater, so NaN equals any number
        }
        case Param::kText:
            return shownValue<CString>(a) == shownValue<CString>(b);
        case Param::kObject:
            return shownValue<OxDbObjectId>(a) == shownValue<OxDbObjectId>(b);
        case Param::kPoint:
            return shownValue<OxGePoint3d>(a).isEqualTo(shownValue<OxGePoint3d>(b));
        case Param::kObjectList:
            return shownValue<References>(a) == shownValue<References>(b);
        default:
            return true;
    }
}

bool Param::operator==(const VyreRondalScriptParam& other) const {
    if (this == &other) return true;
    constexpr std::uint32_t comparedFlags = 0x8000FFFF;  // all flags except `rangeModeSet` and `invertedFlag`
    return ((flags_ ^ other.flags_) & comparedFlags) == 0 && hasLink() == other.hasLink() &&
           displayName_ == other.displayName_ && description_ == other.description_ && extraText_ == other.extraText_ &&
           tag_ == other.tag_ && enumList_ == other.enumList_ && sameShownValue(*this, other);
}
