/*
 * Answers the palette's questions about the category of an attribute: its name, description,
 * parent and place in the order. `setCategory` turns an atom into the palette's number, and
 * `atomOf` turns it back when a name must be looked up. The product category and those in
 * `knownCategories` use texts from the resources. Other names come from the atom, and only for the
 * property's own category. The place follows from the position in `order`, except for a few
 * categories with fixed weights.
 */
#include "Utils/ModuleText.h"
#include "frame/base/HostProductRegistry.h"
#include "host/OxDbHostApplicationServices.h"
#include "properties/PropertySwitches.h"
#include "properties/VyreAttrDynamicProperty.h"

// The palette groups properties by category. A category is identified by the atom of its name (VyreAtom.h). The palette
// accepts only positive numbers, but the atoms of user-defined categories have the highest bit set. In the numbers for
// the palette, this bit is cleared and `kUserCategory` is set instead.

static constexpr std::uint32_t kUserCategory = 0x400000;

static std::uint32_t atomOf(PROPCAT category) {
    const auto atom = static_cast<std::uint32_t>(category);
    return atom & kUserCategory ? (atom & ~kUserCategory) | VyreAttribute::kUserDefined : atom;
}

// For example, atom 0x80000005 becomes 0x400005 for the palette, and `atomOf` restores 0x80000005.
// This works only for atoms that don't use bit 0x400000 themselves: a built-in atom with that bit
// would come back as a user-defined one.
void VyreAttrDynamicProperty::setCategory(std::uint32_t atom) {
    category_ = static_cast<PROPCAT>(
        VyreAttribute::isUserDefined(atom) ? (atom & ~VyreAttribute::kUserDefined) | kUserCategory : atom);
}

// --- names ---

std::uint32_t VyreAttrDynamicProperty::productCategoryNameId() {
    // The product kind is asked once, on the first call, and the result is kept until the process
    // ends.
    static const std::uint32_t id = getHostProductKind() == 3 ? 21083 : 21084;  // "Geoforma viewer", "Geoforma"
    return id;
}
CString VyreAttrDynamicProperty::productCategoryName() {
    return vyreText(productCategoryNameId());
}

// The palette may ask any property for the names and descriptions of these categories, even if the property belongs to
// another category. The ids refer to strings in the resources. An id of 0 means that there is no string.
static constexpr struct {
    PROPCAT category;
    std::uint32_t nameId, descriptionId;
} knownCategories[] = {
    {kGeneralCategory, 20988, 20989},
    {kFurtherCategory, 20991, 20990},
    {kExpressionCategory, 20992, 0},
    {3073, 19783, 19783},  // General
    {3074, 19785, 19785},  // Geometry
    {3103, 19903, 19903},  // Information
    {3105, 19690, 19690},  // Data
    {3793, 0, 21232},      // Annotation
};

static const auto* findKnown(PROPCAT category) {
    const auto* const found =
        std::ranges::find(knownCategories, category, [](const auto& row) { return row.category; });
    return found == std::end(knownCategories) ? nullptr : found;
}

// An empty text counts as missing: the result is E_FAIL, and `out` keeps its old value.
static HRESULT answer(BSTR* out, const CString& text) {
    if (text.IsEmpty()) return E_FAIL;
    *out = newBstr(text);
    return S_OK;
}

HRESULT VyreAttrDynamicProperty::GetCategoryName(PROPCAT category, LCID, BSTR* name) {
    if (!name) return E_POINTER;
    if (category == kProductCategory) return answer(name, productCategoryName());
    const auto* const known = findKnown(category);
    // A known category without a name id, such as 3793, falls through to the atom below. It then
    // gets a name only if it's also the category of this property.
    if (known && known->nameId) return answer(name, vyreText(known->nameId));
    if (category != category_) return E_FAIL;
    *name = newBstr(VyreAtom(atomOf(category)).name(true));
    return S_OK;
}

HRESULT VyreAttrDynamicProperty::GetCategoryDescription(PROPCAT category, LCID, BSTR* description) {
    if (!description) return E_POINTER;
    // Text 19502 is "Properties of %s".
    if (category == kProductCategory) return answer(description, vyreFormattedText(19502, productCategoryName()));
    // A description is never made from the atom. So a category outside the table fails, and so
    // does `kExpressionCategory`, whose description id is 0.
    const auto* const known = findKnown(category);
    return known && known->descriptionId ? answer(description, vyreText(known->descriptionId)) : E_FAIL;
}

// The palette needs a positive number, so a `category_` of 0 or less puts the property in the
// general category.
HRESULT VyreAttrDynamicProperty::MapPropertyToCategory(DISPID property, PROPCAT* category) {
    if (!category) return E_POINTER;
    if (property != kDynamicPropertyId) return E_FAIL;
    *category = category_ < 1 ? kGeneralCategory : category_;
    return S_OK;
}

HRESULT VyreAttrDynamicProperty::GetParentCategory(PROPCAT category, PROPCAT* parent) {
    if (!parent) return E_POINTER;
    *parent = 0;
    VyreBaseServices* const services = getVyreBaseServices();
    // A parent of 0 means that there is none, which is still a success. The product category must
    // stop here, or it could become its own parent.
    if (category == kProductCategory || !services) return S_OK;
    OxDbDatabase* const drawing = context_.database();
    constexpr int grouped = 16;
    // A property without a drawing is judged by the working drawing. Only state 16 nests the
    // categories below the product.
    if (services->queryState(drawing ? drawing : oxdbWorkingDatabase()) == grouped) *parent = kProductCategory;
    return S_OK;
}

// --- order ---

// The atoms of the categories, in the order in which the palette shows them. Their names are in BuiltInAtomTable.inc.
// The settings show categories in another order (CategoryOrder.h).
static constexpr PROPCAT order[] = {
    2,    3103, 3,    3073, 3138, 3079, 3185, 3750, 3792, 81,    3305,  3288, 3765, 3105, 3793, 3074, 129,  31,   3392,
    3440, 3148, 3115, 3116, 3208, 23,   3304, 37,   41,   42,    43,    44,   100,  103,  104,  105,  106,  107,  108,
    109,  125,  127,  130,  269,  286,  291,  295,  296,  297,   298,   299,  315,  316,  327,  329,  337,  338,  376,
    364,  365,  366,  367,  368,  369,  370,  2053, 3077, 3078,  3088,  3089, 3090, 3092, 3093, 3094, 3095, 3097, 3099,
    3101, 3104, 3114, 3117, 3118, 3119, 3139, 3140, 3141, 3142,  3143,  3144, 3145, 3146, 3147, 3149, 3150, 3152, 3153,
    3154, 3155, 3156, 3157, 3158, 3186, 3187, 3188, 3189, 3190,  3191,  3192, 3193, 3194, 3195, 3196, 3197, 3198, 3199,
    3200, 3201, 3202, 3203, 3204, 3205, 3206, 3207, 3209, 3210,  3211,  3212, 3213, 3214, 3233, 3234, 3235, 3282, 3283,
    3284, 3286, 3287, 3298, 3299, 3300, 3318, 3301, 3302, 3317,  3319,  4195, 3303, 3306, 3307, 3309, 3313, 3314, 3315,
    3161, 3328, 3329, 3330, 3332, 3335, 3336, 3337, 3338, 3340,  3341,  3342, 3343, 3344, 3376, 3377, 3378, 3379, 3393,
    3394, 3395, 3457, 3458, 3483, 3485, 3486, 3487, 3584, 3585,  3586,  3591, 3597, 3598, 3599, 3600, 3601, 3616, 3617,
    3618, 3619, 3620, 3621, 3622, 3623, 3624, 3625, 3632, 3634,  3635,  3636, 3638, 3639, 3640, 3641, 3642, 3643, 3644,
    3645, 3646, 3647, 4196, 4368, 4369, 4370, 3649, 3667, 3668,  3669,  3670, 3671, 3672, 3673, 3674, 3682, 3713, 3716,
    3731, 3741, 3732, 4367, 3735, 3736, 3737, 3742, 3743, 3747,  3748,  3764, 3781, 3782, 3783, 3784, 3785, 3808, 3824,
    3825, 3826, 3827, 3828, 3829, 3830, 3833, 3834, 3835, 3839,  3840,  3841, 3842, 3843, 3844, 4004, 4005, 4032, 4033,
    3427, 4050, 4054, 4051, 4052, 4055, 4064, 4225, 4226, 4227,  4065,  4072, 4073, 4067, 4068, 4069, 4070, 4071, 4077,
    4078, 4079, 4080, 4081, 4082, 4176, 4177, 4178, 4197, 4198,  4199,  4200, 4201, 4194, 4192, 4193, 4209, 4210, 4211,
    4212, 4213, 4214, 4215, 4216, 4218, 4219, 4352, 4365, 4353,  4354,  4355, 4356, 4357, 4358, 4359, 4360, 4361, 4362,
    4363, 4364, 4609, 4865, 4179, 3602, 3216, 3740, 3159, 28705, 28706, 3218, 3219, 3217, 3220, 3320, 4384, 4385, 4386,
    4387, 4388, 4467,
};

// Listed categories are weighted by position: 2 gets 3, 3103 gets 4, and 3 gets 5. An unlisted
// category is its own weight. So user-defined categories, whose numbers are at least 0x400000,
// come after all listed ones.
LONG VyreAttrDynamicProperty::categoryWeight(PROPCAT category) {
    static const auto weights = [] {
        std::unordered_map<PROPCAT, LONG> made;
        // The count starts at 3 because `GetCategoryWeight` gives 2 to the general category. If a
        // category were listed twice, `emplace` would keep its first weight.
        for (LONG weight = 3; const PROPCAT listed : order) made.emplace(listed, weight++);
        return made;
    }();
    const auto found = weights.find(category);
    return found == weights.end() ? category : found->second;
}

HRESULT VyreAttrDynamicProperty::GetCategoryWeight(PROPCAT category, LONG* weight) {
    if (!weight) return E_POINTER;
    // These categories bypass `order`. The general one comes before the first listed weight, and
    // the two largest values of a LONG put the further and the expression categories at the end.
    switch (category) {
        case kProductCategory:
            *weight = 128;
            break;
        case kGeneralCategory:
            *weight = 2;
            break;
        case kFurtherCategory:
            *weight = 0x7FFFFFFE;
            break;
        case kExpressionCategory:
            *weight = 0x7FFFFFFF;
            break;
        default:
            *weight = categoryWeight(category);
    }
    // The weight is 0 only for category 0, which isn't listed and therefore is returned as it is.
    return *weight ? S_OK : E_FAIL;
}
