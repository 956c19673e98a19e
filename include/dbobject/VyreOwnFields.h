#pragma once

#include <vector>

#include "dbobject/VyreDbEntity.h"
#include "dbobject/VyreImpEnt.h"
#include "dbobject/base/PartialUndo.h"
#include "dbobject/base/RecordFields.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"

// The base class for implementations, which are the objects that contain the data of entities (VyreImpEnt.h). It is
// needed if an implementation has fields of its own: data that aren't attributes. The fields are described once, for
// filing, copying and undo:
//
//     class RoadSignImp : public VyreOwnFields<RoadSignImp, VyreImpEnt, 2> {
//     public:
//         void setHeight(double height) {
//             beginChange();  // undo restores the fields as they are now
//             height_ = height;
//         }
//
//         template <class Fields>
//         void fields(Fields& record, int version) {
//             record.value(height_);
//             if (version >= 2) record.value(facesTraffic_);
//         }
//
// The number 2 is the version of the fields of this class, which is filed before them. If an object was written with a
// later version, it becomes a proxy, and its drawing is marked as containing newer objects.
//
// If a class has no fields yet but may get some later, give it an empty function `fields` now. Otherwise, existing
// objects become proxies when the first field is added.
//
// To add a field:
//
//     1. Raise the version.
//     2. Add a member. RecordFields.h lists the types that `value` accepts: plain values, vectors, structs and others.
//        For an id, use OxDbHardPointerId if the object must be copied together with the entity to another drawing, and
//        OxDbSoftPointerId otherwise. For the id of an attribute, use VyreAtom, because its number may differ in the
//        next session.
//     3. At the end of `fields`, add one call of `value` for the whole member, with a check of the version as above.
//        Don't use loops, and don't check other fields: copying needs the same sequence of calls for all objects.
//     4. Write a setter that calls `beginChange` first.
//     5. If the field is a length that must be scaled with the entity, override `applyScaling`. It is only called for
//        classes that derive from `VyreDbGeo`.
//     6. Extend the test of the class.
//
// A field can also be an attribute bucket (VyreAttributeBucket.h). When an entity is read from a file, the attributes
// in the file replace those that its constructor has added to the bucket. Copies of the entity get the attributes in
// the bucket, but not its flags and tables.
template <class Class, class Base, std::int16_t recordVersion>
class VyreOwnFields : public Base {
public:
    using Base::Base;

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override {
        if (const auto status = Base::dwgInFieldsVersioned(filer, version)) return status;
        std::int16_t ownVersion = 0;
        if (const auto status = filer->readInt16(ownVersion)) return status;
        if (ownVersion > recordVersion) {
            VyreDatabaseDataVyreBase::setHasNewerObjects(this->database());
            return Quarn::eMakeMeProxy;
        }
        return visit(VyreRecordFields<FieldReader>(filer, version, ownVersion));
    }

    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override {
        if (const auto status = Base::dwgOutFieldsVersioned(filer, version)) return status;
        if (const auto status = filer->writeInt16(recordVersion)) return status;
        return fileAll(filer);
    }

    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override {
        if (const auto status = Base::copyFrom(other)) return status;
        auto* const source = dynamic_cast<Class*>(const_cast<OxRxObject*>(other));
        if (!source) return Quarn::eWrongObjectType;
        FieldList fields;
        source->fields(fields, recordVersion);
        FieldCopier copier{fields.members.data()};
        self().fields(copier, recordVersion);
        return Quarn::eOk;
    }

    Quarn::ErrorStatus applyPartialUndo(OxDbDwgFiler* filer, OxRxClass* recorder) override {
        if (recorder == VyreDbEntity::desc()) return Base::applyPartialUndo(filer, recorder);
        std::int32_t level = 0;
        if (const auto status = filer->readInt32(level)) return status;
        return replayFields(filer, level);
    }

protected:
    // Asserts write access, and records the fields for undo. Call this before each change of a field.
    void beginChange() {
        OxDbObject* const entity = this->dbObject();
        if (!entity) return this->assertWriteEnabled();
        entity->assertWriteEnabled(false, true);
        OxDbDwgFiler* const filer = getUndoFilerForPartialUndo(entity);
        if (!filer) return;
        filer->writeAddress(entity->isA());
        filer->writeInt32(ownLevel);
        fileAll(filer);
    }

    // Each class with fields of its own writes separate undo records. They begin with this number: 1 for the first such
    // class above VyreImpEnt, 2 for a class derived from it, and so on.
    static constexpr std::int32_t ownLevel = [] {
        if constexpr (requires { Base::ownLevel; })
            return Base::ownLevel + 1;
        else
            return 1;
    }();
    Quarn::ErrorStatus replayFields(OxDbDwgFiler* filer, std::int32_t level) {
        if constexpr (ownLevel > 1)
            if (level < ownLevel) return Base::replayFields(filer, level);
        beginChange();
        return visit(VyreRecordFields<FieldReader>(filer, vyreCurrentObjectVersion(), recordVersion));
    }

private:
    struct FieldList {
        static constexpr bool reading = false;
        void value(const auto& member) { members.push_back(&member); }
        void bytes(const auto& member) { members.push_back(&member); }
        std::vector<const void*> members;
    };
    struct FieldCopier {
        static constexpr bool reading = true;
        template <class T>
        void value(T& member) {
            member = *static_cast<const T*>(*next++);
        }
        void bytes(auto& member) { value(member); }
        const void* const* next;
    };

    Class& self() { return static_cast<Class&>(*this); }
    template <class Record>
    Quarn::ErrorStatus visit(Record record) {
        self().fields(record, record.ownVersion);
        return record.status();
    }
    // Writes the values of the fields to `filer`. `fields` isn't const, because the same function also sets the members
    // when an object is read from a file. Here it doesn't change them, so the const_cast is safe.
    Quarn::ErrorStatus fileAll(OxDbDwgFiler* filer) const {
        return const_cast<VyreOwnFields*>(this)->visit(
            VyreRecordFields<FieldWriter>(filer, vyreCurrentObjectVersion(), recordVersion));
    }
};
