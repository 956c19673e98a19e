/*
 * Compares, files and prints anchor definitions, which are buckets of attributes with a feature
 * type, a reference to an originating object and nested child definitions. The set `registered_`
 * decides which attributes take part in equality and order; other attributes are stored and
 * printed but don't affect a comparison. Comparing, writing and reading all descend into the
 * children, so one call handles a whole tree. The reader must take the fields in exactly the order
 * in which the writer puts them, except where an older version number selects an older layout.
 */
#include "atoms/VyreAtom.h"
#include "filers/OxDbDwgFiler.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Desktop.h"
#include "properties/VyreFeatureAnchorDefinition.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

using Definition = VyreFeatureAnchorDefinition;
using Data = VyreDatabaseDataVyreBase;

Definition& Definition::operator=(const Definition& other) {
    if (this == &other) return *this;
    VyreAttributeBucket::operator=(other);
    origin_ = other.origin_;
    featureType_ = other.featureType_;
    hasFeatureType_ = other.hasFeatureType_;
    registered_ = other.registered_;
    children_ = std::vector(other.children_);  // copied first, because `other` may be one of the children
    return *this;
}

// Leaves `type` unchanged if no type has been set. A separate flag records that, so 0 can be a
// type like any other number.
bool Definition::getFeatureType(std::uint32_t& type) const {
    if (hasFeatureType_) type = featureType_;
    return hasFeatureType_;
}
void Definition::setFeatureType(std::uint32_t type) {
    featureType_ = type;
    hasFeatureType_ = true;
}

// Gives the caller a copy, so changing `child` doesn't change this definition. `child` stays as it
// was if the index is out of range.
bool Definition::getChild(std::size_t index, Definition& child) const {
    if (index >= children_.size()) return false;
    child = Definition(children_[index]);
    return true;
}

// Appends only the ids registered for comparing, whether or not they have a value. The ids that
// are really stored come from the base class, as in `dump`.
void Definition::getAttrIds(KivULongList& ids, const Key&) const {
    for (const std::uint32_t id : registered_) ids.add_tail(id);
}

// --- comparing ---

bool Definition::operator==(const Definition& other) const {
    // The cheap fields come first and the children last, because each child is compared in the
    // same way again. The order of the children counts.
    return this == &other || (featureType_ == other.featureType_ && origin_.equals(other.origin_) &&
                              origin_.furtherWord() == other.origin_.furtherWord() &&
                              registeredAttributesEqual(other) && std::ranges::equal(children_, other.children_));
}

bool Definition::operator<(const Definition& other) const {
    if (this == &other) return false;
    const auto identity = [](const Definition& definition) {
        // Objects in two drawings can have the same handle, so the comparison also includes the object ids.
        const KivCrossReference& origin = definition.origin_;
        return std::tuple(definition.featureType_, origin.handle(), origin.furtherWord(), origin.objectId());
    };
    if (identity(*this) != identity(other)) return identity(*this) < identity(other);
    // Neither side being less means that the registered attributes are equivalent. Only then do
    // the children decide, first by their number and then one by one.
    if (registeredAttributesLess(other)) return true;
    if (other.registeredAttributesLess(*this)) return false;
    if (children_.size() != other.children_.size()) return children_.size() < other.children_.size();
    return std::lexicographical_compare(children_.begin(), children_.end(), other.children_.begin(),
                                        other.children_.end());
}

bool Definition::registeredAttributesEqual(const Definition& other) const {
    return registered_ == other.registered_ && std::ranges::all_of(registered_, [&](std::uint32_t id) {
               VyreAttribute own(id), others(id);
               const bool hasOwn = getAttribute(own), hasOthers = other.getAttribute(others);
               // An attribute that has no value on either side counts as equal. If only one side
               // has a value, the definitions differ.
               return hasOwn == hasOthers && (!hasOwn || own == others);
           });
}

bool Definition::registeredAttributesLess(const Definition& other) const {
    if (registered_.size() != other.registered_.size()) return registered_.size() < other.registered_.size();
    if (registered_ != other.registered_) return registered_ < other.registered_;
    // Both calls walk the ids of this definition. That is enough, because the two sets are equal
    // at this point.
    const auto missingIn = [&](const Definition& definition) {
        std::vector<std::uint32_t> missing;
        for (const std::uint32_t id : registered_)
            if (!definition.hasAttribute(id)) missing.push_back(id);
        return missing;
    };
    // First compare which attributes have no value, and only then the values. If only the attributes that both
    // definitions have were compared, the order could be circular: a < b < c < a.
    const auto here = missingIn(*this), there = missingIn(other);
    // The definition that lacks more values sorts first. Example with ids 1, 2, 3: a has 1=1, 3=2;
    // b has 1=2, 2=1; c has 2=2, 3=1. Shared values alone would give a < b < c < a. Here the
    // missing ids are {2}, {3} and {1}, so the order is c < a < b.
    if (here.size() != there.size()) return here.size() > there.size();
    if (here != there) return here < there;
    for (const std::uint32_t id : registered_) {
        VyreAttribute own(id), others(id);
        if (getAttribute(own) && other.getAttribute(others) && own != others) return own < others;
    }
    return false;
}

// --- filing ---

Quarn::ErrorStatus Definition::dwgOutFields(OxDbDwgFiler* filer, int version) const {
    // Keep this order in step with `read`: attributes, origin, feature type, registered ids,
    // children. The two lists are each preceded by their count.
    dwgOutNaming(registered_, filer, version);
    origin_.dwgOut(filer, 1);
    filer->writeBool(hasFeatureType_);
    filer->writeUInt32(featureType_);
    filer->writeUInt32(static_cast<std::uint32_t>(registered_.size()));
    for (const std::uint32_t id : registered_) filer->writeUInt32(Data::numberInFile(filer, id));
    filer->writeUInt32(static_cast<std::uint32_t>(children_.size()));
    for (const Definition& child : children_) child.dwgOutFields(filer, version);
    return filer->filerStatus();
}

Quarn::ErrorStatus Definition::dwgInFields(OxDbDwgFiler* filer, int version) {
    return read(filer, version, 0);
}

Quarn::ErrorStatus Definition::read(OxDbDwgFiler* filer, int version, int depth) {
    constexpr int deepest = 256, firstWithReferences = 603, firstWithChildren = 714;
    // Each level of children is one more recursive call, so the limit stops damaged data from
    // exhausting the stack. The outermost definition has depth 0.
    if (depth > deepest) return Quarn::eInvalidInput;
    removeAll();
    registered_.clear();
    children_.clear();
    if (const auto status = dwgIn(filer, version)) return status;
    // Before version 603 the origin was filed as a plain hard pointer id, so it is wrapped in a
    // reference here.
    if (version < firstWithReferences) {
        OxDbHardPointerId id;
        filer->readHardPointerId(id);
        origin_ = KivCrossReference(id);
    } else
        origin_.dwgIn(filer, 1);
    filer->readBool(hasFeatureType_);
    filer->readUInt32(featureType_);
    std::uint32_t count = 0;
    // The count from the file isn't used to reserve memory. If it is too large, the loop ends at
    // the filer's first error.
    for (filer->readUInt32(count); count && !filer->filerStatus(); --count)
        if (std::uint32_t id = 0; !filer->readUInt32(id)) registered_.insert(Data::findIdRead(filer, id));
    if (version < firstWithChildren || filer->filerStatus()) return filer->filerStatus();
    for (filer->readUInt32(count); count && !filer->filerStatus(); --count) {
        Definition child;
        // An error in a child ends the whole read. The children read before it stay in the list.
        if (const auto status = child.read(filer, version, depth + 1)) return status;
        children_.push_back(std::move(child));
    }
    return filer->filerStatus();
}

// --- debugging ---

void Definition::dump(OxDbDatabase* drawing) const {
    if (!drawing) drawing = oxdbWorkingDatabase();
    const auto write = []<class... T>(const char16_t* format, const T&... arguments) {
        CString line;
        line.Format(format, arguments...);
        writeDebugOutput(line);
    };
    const auto valueOf = [&](std::uint32_t id) {
        VyreAttribute value(id);
        if (!getAttribute(value)) return CString(u"Not set");
        const VyreAttributeTypeInfo* const info = VyreAttribute::getTypeInfo(id, drawing);
        return info ? info->formatValueForObject(value, OxDbObjectId()) : CString(u"Unable to format value");
    };
    write(u"\n--------------------\n    Anchor definition\n--------------------\n");
    write(u"\nFeature type:  %d", featureType_);
    write(u"\nOriginating object:  0x%Ix", origin_.handle().value());
    write(u"\nAttributes registered for compare:\n");
    for (const std::uint32_t id : registered_)
        write(u"  Id: 0x%x  Name: %s  Value: %s\n", id, VyreAtom(id).name(true), valueOf(id));
    write(u"\nAttributes set:\n");
    KivULongList stored;
    // The call names the base class because this class's own `getAttrIds` returns just the
    // registered ids.
    VyreAttributeBucket::getAttrIds(stored, vyreDefaultAttributeKey);
    for (const std::uint32_t id : stored)
        write(u"  Id:  0x%x  Name:  %s  Value:  %s  %s\n", id, VyreAtom(id).name(true), valueOf(id),
              registered_.contains(id) ? u"** registered for compare **" : u"");
}

void VyreFeatureAnchorFrame::transformBy(const OxGeMatrix3d& matrix) {
    position.transformBy(matrix);
    direction.transformBy(matrix);
    start.transformBy(matrix);
    end.transformBy(matrix);
    // The plan point is transformed as a point at height 0, and the resulting height is dropped.
    // Example: a move by (10, 0, 5) takes (1, 2) to (11, 2).
    OxGePoint3d point(inPlan.x, inPlan.y, 0);
    point.transformBy(matrix);
    inPlan = {point.x, point.y};
}
