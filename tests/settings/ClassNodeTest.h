#pragma once

#include "TreeTest.h"
#include "dbobject/VyreDbEntity.h"
#include "expressions/ExpressionAttribute.h"
#include "expressions/ExpressionTypeInfo.h"
#include "settings/base/DrawingSettings.h"
#include "settings/classes/VyreDbClassNode.h"
#include "typeinfo/EnumTypeInfos.h"
#include "typeinfo/IntegerTypeInfos.h"
#include "typeinfo/TextTypeInfos.h"
#include "typeinfo/VyreAttributeTypeInfoDouble.h"

// Provides a drawing and functions that add attributes to the class of all entities, as users do. `classNode` is the
// node that stores these attributes.
class ClassNodeTest : public TreeTest {
protected:
    using A = VyreAttribute;
    using Definition = VyreDbUserDefinedAttribute;

    static SmartObject<VyreDbClassNode> nodeOf(OxDbObjectId id, OxDb::OpenMode mode = OxDb::kForWrite) {
        return SmartObject<VyreDbClassNode>(id, mode);
    }
    static OxDbObjectId classNodeIn(OxDbDatabase& in) {
        return VyreDbClassNode::getClassNode(&in, VyreDbEntity::desc(), true);
    }

    // Defines a new attribute with the given name. Each call creates a different attribute, even if the name is the
    // same, so that tests don't influence each other.
    std::uint32_t define(const char16_t* name, const VyreAttributeTypeInfo& info, A::Kind kind) {
        return nodeOf(classNode)->createUserDefinedAttribute(VyreAtom(kind), name, {}, &info);
    }
    std::uint32_t defineText(const char16_t* name) { return define(name, VyreAttributeTypeInfoString(), A::kSTRING); }

    OxDbObjectId addEntity() { return add(new VyreDbEntity); }
    static CString textOf(OxDbObjectId entity, std::uint32_t id) {
        return SmartObject<VyreDbEntity>(entity)->getString(id);
    }
    static void setText(OxDbObjectId entity, std::uint32_t id, const char16_t* text) {
        EXPECT_EQ(SmartObject<VyreDbEntity>(entity, OxDb::kForWrite)->setString(id, text), Quarn::eOk);
    }
    // Returns the value that an attribute's definition stores. It is a copy of the value that was last set in the class
    // node.
    static CString definitionValueOf(OxDbObjectId definition) {
        CString text;
        SmartObject<Definition>(definition)->defaultValue().getString(text);
        return text;
    }
    int usesOf(std::uint32_t id) {
        const auto* const info = A::lookupTypeInfo(id, &drawing);
        return info ? info->getUseCount() : -1;
    }

    const OxDbObjectId classNode = classNodeIn(drawing);
};
