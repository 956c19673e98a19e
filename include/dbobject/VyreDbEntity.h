#pragma once

#include <vector>

#include "Utils/VyreIntersectGeometry.h"
#include "Utils/VyreVisitors.h"
#include "attributes/AttributeWatchers.h"
#include "dbobject/VyreImpEnt.h"
#include "dbobject/base/TypedOpen.h"
#include "editor/OxDbGripData.h"
#include "framework/KivDbEntity.h"
#include "machine/Times.h"
#include "settings/base/VyreITreeoidObject.h"

class KivDbObjectIdNotificationData;
struct VyreDependentFile;
struct VyreFileRetarget;
class VyreFeatureParameter;
class VyreParameterDynamicProperty;

// A grip of an entity. It consists of a grip object and a record that describes the grip to the host. The entity owns
// both, so the host must not delete the record.
struct VyreEntityGrip {
    // Example: `grips.emplace_back(std::make_unique<KivGrip>(point, *this))`
    template <class Grip>
    explicit VyreEntityGrip(std::unique_ptr<Grip> made) : hostRecord(made->hostRecord()) {
        hostRecord->dispose = [](OxDbGripData*) {};
        grip = std::move(made);
    }

    std::unique_ptr<OxRxObject> grip;
    OxDbGripData* hostRecord = nullptr;
};
using VyreEntityGrips = std::vector<VyreEntityGrip>;

// The interface through which generic code reads and changes the attributes of an entity.
//
// An entity class inherits two functions with the name `database`. If the entity is in no drawing, the host's function
// returns null, but the function of this interface returns the working drawing. Entity classes call `databaseOrWorking`
// if they need the working drawing in this case.
class VyreEntityBin : public VyreITreeoidObject {
public:
    // Returns the entity's drawing, or the working drawing if the entity is in none.
    virtual OxDbDatabase* databaseOrWorking() const = 0;
    OxDbDatabase* database() const final { return databaseOrWorking(); }
};

// The base class of all graphical objects of the product. An entity consists of two objects. The host opens, files,
// draws and erases the object of this class. The second object is the implementation, which contains the entity's data
// (VyreImpEnt.h).
//
// The values of an entity are attributes, each with an id. Generic code, such as the property palette, expressions and
// field codes, reads and changes them by their ids, without knowing the entity's class. Every entity has the general
// attributes: name, description, layer, style, colour and so on.
//
//     class VyreDbRoadSign : public VyreDbBridgeImpl<VyreDbEntity, RoadSignImp> {  // VyreDbBridgeImpl.h
//         VYRE_DECLARE_CLASS(VyreDbRoadSign);                                      // frame/base/ClassRegistration.h
//     …
//     NewObject sign(std::make_unique<VyreDbRoadSign>());
//     if (const auto status = transAddToModelSpace(sign.get(), drawing)) return status;  // Utils/TransactionHelpers.h
//     sign->setDouble(kHeight, 2.5);                                                     // with undo
//     return sign.keep();
//
// To add an entity class:
//
//     1. Give it a name that begins with "VyreDb". This is how the command that purges the product's data from a
//        drawing recognises the product's entities. Entities with other names would remain, but lose their styles.
//     2. Derive it from this class or, if it has a location and a direction, from VyreDbGeo (VyreDbGeo.h).
//     3. Register it with the host (frame/base/ClassRegistration.h). The second argument is the base class from step 2.
//        The class needs a constructor without parameters:
//
//            VYRE_DEFINE_CLASS(VyreDbRoadSign, VyreDbEntity, .creator = oxrxCreate<VyreDbRoadSign>,
//                              .dxfName = u"ROAD_SIGN", .proxyFlags = VyreProxyFlags::entity,
//                              .module = u"RoadSigns130", .displayNameId = 1)
//
//     4. For values that users see, add attributes (VyreOwnAttributes.h).
//     5. For all other data, write an implementation with fields (VyreOwnFields.h), and connect it with the entity
//        class (VyreDbBridgeImpl.h). A class that only has attributes doesn't need an implementation of its own. But if
//        it may get fields later, write one without fields now.
//     6. Override the functions that the class needs. For most classes, these are enough:
//
// | drawTo (framework/KivStreams.h), collectGripRecords | how it looks, and where users can drag it |
// | subTransformBy, subMoveGripPointsAt | how it moves |
// | updateImplementation | computes values that depend on its data; called when it is closed after `markModified` |
// | getAttribute | only for attributes that must be computed whenever they are read |
// | getBaseClassName | the class name under which it is published; VyreOwnAttributes.h already overrides it |
//
// Values that depend on other objects are updated by an action body (assoc/VyreDbAssocActionBody.h), which is filed and
// copied together with the entity.
//
// The entity and its implementation are always open at the same time. So code may check access through the entity, and
// then read and write the data in the implementation.
class VyreDbEntity : public VyreTypedOpen<VyreDbEntity, VyreVersionedFrame<VyreDbEntity, KivDbEntity>>,
                     public VyreEntityBin,
                     public VyreVisitors::VyreBaseVisitable<bool>,
                     public VyreIntersectGeometrySource {
    VYRE_DECLARE_CLASS(VyreDbEntity);

    // If `noImplementation` is set, the entity gets no object for its data (VyreImpEnt.h). A derived class must then
    // attach one itself.
    explicit VyreDbEntity(bool noImplementation = false);
    ~VyreDbEntity() override;

    // Return the implementation, which contains the entity's data, or null if none has been attached yet. These
    // functions don't check whether the entity is open.
    const VyreImpEnt* impForRead() const { return static_cast<const VyreImpEnt*>(KivDbEntity::impForRead()); }
    VyreImpEnt* impForWrite() { return static_cast<VyreImpEnt*>(KivDbEntity::impForWrite()); }

    using KivDbEntity::database;
    OxDbDatabase* databaseOrWorking() const override;

    // ===== functions that product classes may override; keep their order, because compiled modules rely on it =====

    // --- settings that all entities of the class share, stored in its class node (VyreDbClassNode.h) ---
    // Sets the default values in `node`, which contains the settings that all entities of the class `oxClass` share.
    // Called only by modules that create such nodes themselves. `version` is the version for which the node was last
    // upgraded.
    virtual void initGeneralAttributes(IVyreAttributeBin& node, OxRxClass* oxClass, int version);
    // Despite its name, this function adds missing settings to `node`, which contains the settings that all entities of
    // this class share. Settings are missing if the node is new or was created by an older release.
    virtual void initGeneralAttributeDisplayNames(IVyreAttributeBin& node, std::int16_t version);
    virtual void beforeClassNodeSave(IVyreAttributeBin& /*node*/, std::int16_t /*version*/) {}

    // --- attributes ---
    virtual bool readAttribute(VyreAttribute& attribute) const { return getAttribute(attribute); }
    virtual void reserved5() {}
    // Appends the ids of the general attributes, such as the name and the layer. For each id, also appends the default
    // key to `keys`. This key means that the value isn't part of an attribute table.
    virtual void collectAttributeValues(KivULongList& ids, std::vector<Key>& keys) const;
    virtual void enumerateGeneralAttributeIds(KivULongList& ids) const;
    // Returns the root of the drawing's settings tree.
    virtual OxDbObjectId getDrawingSettings() const;
    // Reads a value only if it is stored with the entity: this function doesn't compute values. Returns false if `key`
    // refers to a table of attribute values.
    virtual bool getStoredAttribute(VyreAttribute& attribute, const Key& key) const;
    // Stores a value with the entity. A class that overrides this function must also call `notifyAttributeChanged`,
    // because the function of the base class doesn't notify the objects that watch the attribute.
    virtual bool setStoredAttribute(const VyreAttribute& attribute, const Key& key);
    virtual void setName(VyreAtom name);
    virtual void setDescription(const CString& description);
    // Sets `text` to `nameTemplate`, in which field codes such as "<[GeneralDescription]>" are replaced by the entity's
    // values. If `storeAsName` is set, the result also becomes the entity's name.
    virtual void applyNameTemplate(CString& text, const CString& nameTemplate, bool storeAsName);
    virtual Quarn::ErrorStatus reserved14() { return Quarn::eNotImplementedYet; }
    virtual Quarn::ErrorStatus getStyleName(CString& name) const;
    // Puts the entity on a layer, and creates the layer if it doesn't exist. "*" in the layer's name is replaced by the
    // entity's name.
    virtual void setLayerByName(const CString& name, const CString& templateLayer, bool useClassDefaults);

    // --- style, site and parent node; the setters fail with `eNotImplementedYet` if the class doesn't support them ---
    virtual Quarn::ErrorStatus setStyleId(OxDbObjectId /*style*/) { return Quarn::eNotImplementedYet; }
    virtual Quarn::ErrorStatus setSiteId(OxDbObjectId /*site*/) { return Quarn::eNotImplementedYet; }
    // Called when the entity becomes a child of `node` in the settings tree. This doesn't change the entity's owner in
    // the drawing, which is another object.
    virtual Quarn::ErrorStatus setTreeParent(const OxDbObjectId& /*node*/) { return Quarn::eNotImplementedYet; }
    virtual Quarn::ErrorStatus reserved20() { return Quarn::eNotImplementedYet; }
    virtual Quarn::ErrorStatus reserved21() { return Quarn::eNotImplementedYet; }
    virtual Quarn::ErrorStatus reserved22() { return Quarn::eNotImplementedYet; }
    // Appends to `record` the ids that another object must store in order to refer to this entity. The function of the
    // base class appends only the entity's own id.
    virtual Quarn::ErrorStatus fillObjectIdNotification(KivDbObjectIdNotificationData& record) const;
    // Attribute tables store separate values for the parts of an entity. Sets `key` to the key that stands for `part`
    // in these tables.
    virtual void getDefaultAttributeKey(const OxDbFullSubentPath& part, Key& key) const;
    virtual Quarn::ErrorStatus reserved25() { return Quarn::eNotImplementedYet; }
    virtual Quarn::ErrorStatus reserved26() { return Quarn::eNotImplementedYet; }
    virtual bool queryCapability(void* /*argument*/, bool& capable) const { return capable = true; }
    virtual Quarn::ErrorStatus reserved28() { return Quarn::eNotImplementedYet; }
    virtual OxDbObjectId getStyleId() const { return {}; }
    virtual OxDbObjectId getSiteId() const { return {}; }
    virtual std::int32_t getSubEntGsMarker() const { return 0; }
    virtual std::int32_t getSecondMarker() const { return 0; }  // value of attribute 0x100101F

    // --- questions of the property palette about one attribute ---
    virtual void getAttributeIds(KivULongList& ids, const Key& key) const { getAttrIds(ids, key, false); }
    virtual bool isLocked(std::uint32_t id, const Key& key) const;
    // Despite its name, returns whether the attribute has no value.
    virtual bool isAttributeReadOnly(std::uint32_t id, const Key& key) const;
    virtual bool removeAttribute(std::uint32_t id, const Key& key);
    // Despite its name, returns whether the attribute may be left without a value.
    virtual bool isAttributeValueSet(std::uint32_t id, const Key& key) const;
    // Returns the text to show for an attribute without a value.
    virtual CString getAttributeValueText(std::uint32_t id, const Key& key) const;
    virtual bool hasAttribute(std::uint32_t id, const Key& key) const;
    virtual bool reserved40() const { return false; }
    // The property palette groups attributes by category, and sorts them by a number called weight. Both usually come
    // from the attribute's type info. To use a different weight or category for this class of entities, set `weight` or
    // `category` and return true.
    virtual bool getAttributeResourceId(std::uint32_t id, std::uint32_t& weight) const;
    virtual bool getAttributeResourceId2(std::uint32_t id, std::uint32_t& category) const;
    virtual void getFeatureParameters(std::vector<VyreFeatureParameter>& /*parameters*/) const {}
    virtual void getAttributeUnitInfo(const VyreFeatureParameter& parameter, std::int32_t& unit, CString& text) const;
    virtual VyreParameterDynamicProperty* createParameterDynamicProperty(const VyreFeatureParameter& parameter) const;

    virtual void beginRegen(bool /*standard*/) {}
    virtual void endRegen(bool /*standard*/) {}
    virtual void* reserved48() { return nullptr; }
    // Returns 0 if users can edit the entity's labels.
    virtual std::int32_t getLabelMarkerState() const { return 0; }
    virtual void* reserved50() { return nullptr; }
    virtual void* reserved51() { return nullptr; }
    // `scale` is set to the number of drawing units that one unit on paper stands for.
    virtual Quarn::ErrorStatus getDrawingScale(double& scale, const Key& key) const;
    virtual bool reserved53() const { return true; }

    // --- filing ---
    virtual Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version);
    virtual Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const;
    virtual Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler* filer, int version);
    virtual Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler* filer, int version) const;

    virtual OxDbObjectId getLinkedObjectId() const;
    virtual Quarn::ErrorStatus setLinkedObjectId(OxDbObjectId object);
    virtual bool getUserFlag() const { return userFlag_; }
    virtual void setUserFlag(bool flag) { userFlag_ = flag; }
    // Copies from `other`: the object GUID, the project version, and whether the entity belongs to a project. Also puts
    // `other` on the layer of this entity.
    virtual Quarn::ErrorStatus copyProjectDataFrom(VyreDbEntity* other);
    virtual std::int64_t reserved63() const { return 0; }
    virtual std::int64_t reserved64() const { return 0; }
    virtual std::int64_t reserved65() const { return 0; }
    virtual std::int64_t reserved66() const { return 0; }
    virtual bool computeFingerprint(std::int32_t property, std::uint64_t& fingerprint) const;
    virtual bool skipsDataReferenceUpdate() const { return impForRead()->skipsReferenceRegistration(); }
    virtual void clearDataReference();
    virtual bool implementationQuery() const { return impForRead()->implementationQuery(); }

    // --- grips ---
    // Appends the entity's grips. If this fails, the host asks for plain grip points instead.
    virtual Quarn::ErrorStatus collectGripRecords(VyreEntityGrips& /*grips*/, double /*viewUnitSize*/, int /*gripSize*/,
                                                  const OxGeVector3d& /*viewDirection*/, int /*flags*/) const {
        return Quarn::eNotImplementedYet;
    }
    virtual void releaseSubEntGrips(OxDb::GripStat status);
    virtual Quarn::ErrorStatus impGripQuery(void* argument, const std::uint32_t& first, const std::uint32_t& second);

    virtual Quarn::ErrorStatus upgradeOpen() { return KivDbEntity::upgradeOpen(); }
    virtual Quarn::ErrorStatus downgradeOpen() { return KivDbEntity::downgradeOpen(); }
    virtual Quarn::ErrorStatus upgradeFromNotify() { return KivDbEntity::upgradeFromNotify(); }
    virtual Quarn::ErrorStatus downgradeToNotify() { return KivDbEntity::downgradeToNotify(); }
    // Erases the entity even if its layer is locked. Afterwards, the layer is always locked, even if it wasn't before.
    virtual Quarn::ErrorStatus eraseOnLockedLayer();
    // Begins an undo record for a class that records its changes itself. After this call, the class writes the old data
    // to the filer that `getUndoFilerForPartialUndo` returns (base/PartialUndo.h). Undo passes the record to
    // `applyPartialUndo`.
    virtual void recordUndoClass();
    virtual void reserved80() {}
    virtual void resubscribeToDrawingSettings() { subscribeToDrawingSettings(); }
    virtual std::int64_t reserved82() const { return 0; }
    // Notifies the module that keeps track of data references, which are entities that show an object of another
    // drawing. `removed` says whether this data reference was removed or only changed.
    virtual void notifyDataReferenceChanged(bool removed);
    virtual void assertWriteEnabledHook() { assertWriteEnabled(true, true); }
    virtual std::int64_t reserved85() const { return impForRead()->reserved6(); }
    virtual std::int64_t reserved86() { return impForWrite()->reserved7(); }

    // --- viewports; their key is the id of the viewport object or, if there is none, the number of the window ---
    virtual void setViewportKey(std::int64_t /*key*/) {}
    virtual std::int64_t viewportKey(const KivStreamQuarn* stream) const;
    virtual std::int64_t currentViewportKey() const { return impForRead()->currentViewportKey(); }
    virtual Quarn::ErrorStatus getStyleIds(OxArray<OxDbObjectId>& ids, void* first, void* second,
                                           const OxRxClass* style, const VyreAtom& key) const;
    virtual bool reserved91() const { return true; }
    virtual bool reserved92() const { return false; }
    Quarn::ErrorStatus getIntersectGeometry(VyreIntersectGeometry&, std::int64_t /*marker*/) const override {
        return Quarn::eNotImplementedYet;
    }

    // --- updates ---
    // `markModified` requests an update. When the entity is closed, `updateImplementation` then computes the values
    // that depend on its data.
    void markModified() override;
    virtual void runPendingUpdate();
    virtual void updateImplementation() { impForWrite()->updateImplementation(); }

    // Asks the add-in of the document server whether the object may be deleted. Returns the add-in's answer, or 0 if
    // there is no add-in.
    static std::int32_t confirmDeleteHook(OxDbObject* object);
    virtual bool checksDocumentManagementOnErase() const { return false; }
    // Returns the class name under which the entity is published to other drawings.
    virtual CString getBaseClassName() const;
    // Returns true if the entity is published to other drawings through a file on the document server. In this case,
    // also warns the user.
    virtual bool warnIfDocumentManagedSource();
    virtual bool getDependentFiles(std::vector<VyreDependentFile>& files, bool useRelativePath) const;
    // Make this entity, which shows an object of another drawing, look for that object in the drawing `record.path`
    // instead. Return false if `record` isn't meant for this entity. For the first function, `record.text` must be a
    // list of handles that contains the entity's handle. For the second function, `record.text` must be the id of the
    // reference.
    virtual bool retargetByHandleList(const VyreFileRetarget& record);
    virtual bool retargetByReferenceId(const VyreFileRetarget& record);
    virtual bool reserved103() const { return false; }

    virtual bool setParentFolderId(OxDbObjectId folder) { return impForWrite()->setParentFolderId(folder); }
    virtual Quarn::ErrorStatus applyDataSourceMapping(OxDbObjectId mapping);
    // Asks the drawing to notify the entity when the drawing's scale or unit changes, because the entity must then be
    // redrawn.
    virtual void subscribeToDrawingSettings();
    virtual void unsubscribeFromDrawingSettings();

    // ===== fields =====
    bool isProjectObject() const { return impForRead()->hasFlag(VyreImpEnt::kIsProjectObject); }
    void setIsProjectObject(bool on) { impForWrite()->setFlag(VyreImpEnt::kIsProjectObject, on); }
    bool isLocked() const { return impForRead()->hasFlag(VyreImpEnt::kIsLocked); }
    void setIsLocked(bool on) { impForWrite()->setFlag(VyreImpEnt::kIsLocked, on); }
    bool showsTooltips() const { return impForRead()->hasFlag(VyreImpEnt::kShowsTooltips); }
    void setShowsTooltips(bool on) { impForWrite()->setFlag(VyreImpEnt::kShowsTooltips, on); }
    bool specialFlag() const { return impForRead()->hasFlag(VyreImpEnt::kSpecialFlag); }
    void setSpecialFlag(bool on) { impForWrite()->setFlag(VyreImpEnt::kSpecialFlag, on); }
    const GUID& projectGuid() const { return impForRead()->projectGuid(); }
    void setProjectGuid(const GUID& guid) { impForWrite()->setProjectGuid(guid); }
    std::int32_t projectVersion() const { return impForRead()->projectVersion(); }
    void setProjectVersion(std::int32_t version) { impForWrite()->setProjectVersion(version); }
    std::uint32_t projectObjectEditCount() const { return impForRead()->projectObjectEditCount(); }
    void setProjectObjectEditCount(std::uint32_t count) { impForWrite()->setProjectObjectEditCount(count); }
    // `raiseProjectObjectEditCount`, `lowerProjectObjectEditCount` and `setObjectGuid` record nothing for undo.
    void raiseProjectObjectEditCount() { impForWrite()->addToProjectObjectEditCount(1); }
    void lowerProjectObjectEditCount() { impForWrite()->addToProjectObjectEditCount(-1); }
    const GUID& objectGuid() const { return impForRead()->objectGuid(); }
    void setObjectGuid(const GUID& guid) { impForWrite()->setObjectGuid(guid); }
    OxDbObjectId getParentFolderId() const { return impForRead()->parentFolderId(); }
    bool hasParentEntity() const;
    OxDbObjectId parentEntityId() const;
    CString layerName() const { return layer(); }

    Quarn::ErrorStatus getOffset(std::uint32_t id, OxGeVector3d& offset, bool& flag) const;
    // Sets an offset by which a part of the entity is moved.
    Quarn::ErrorStatus setOffset(std::uint32_t id, const OxGeVector3d& offset, bool flag);

    // --- data references: entities that show an object of another drawing, called their source ---
    //
    //     VyreDataShortcutKey key;  // identifies the source; see projects/VyreDataShortcuts.h
    //     key.objectType = source->getBaseClassName();
    //     key.handle = source->handle();
    //     key.sourceDrawing = u"C:\\Jobs\\signs.dwg";
    //     key.shortcutFile = key.sourceDrawing + u":";
    //     VyreDataShortcuts::getDataShortcuts(drawing)->findValue(key, true);  // adds it if no project publishes it
    //     sign->setDataReferenceFlags(true, false, true);
    //     sign->setDataShortcutKey(key, true);  // copies the data; `sign` must be in `drawing`
    //
    // An entity is a data reference if a flag or an attribute says so. The attribute is used if older releases must be
    // able to read the reference.
    bool isDataReference() const { return impForRead() && impForRead()->isDataReference(); }
    bool hasDataReferenceFlag() const { return impForRead()->hasFlag(VyreImpEnt::kIsDataReference); }
    bool hasDataReferenceAttribute() const;
    bool isWorkspaceReference() const;
    bool isAnyReference() const { return isDataReference() || isWorkspaceReference(); }
    void setDataReferenceFlags(bool isReference, bool attributeValue, bool markPending);
    const VyreDataShortcutKey* dataShortcutKey() const { return impForRead()->dataShortcutKey(); }
    // Sets the key that identifies the source: the object of another drawing that this entity shows. If this is another
    // source than before, the entity's data are marked as out of date. If `markPending` is set, the data of the new
    // source are copied immediately.
    void setDataShortcutKey(const VyreDataShortcutKey& key, bool markPending);

    // Compare the entity's data with the source: the object of another drawing that the entity shows. The status is 1
    // if the data are up to date, or if nothing is known about the source. It is 2 if the source's drawing has changed
    // but the source hasn't, and 3 if the source has changed or is missing.
    //
    // When a document is opened, its references are updated. To see which references of a file are out of date, read it
    // with `OxDbDatabase::readDwgFile` instead. Such a drawing must first be told about the source:
    //
    //     VyreDataShortcuts::getDataShortcuts(drawing)->findValue(*reference->dataShortcutKey(), true);
    //
    // `dataReferenceStatus` determines the status only at the first call. `refreshDataReferenceStatus` determines it
    // again, and returns whether it is 3 now. Both functions only look at the local copy of the source's drawing. To
    // get the latest copy from the server, call `VyreStovraManager::getLatestFile` first.
    std::uint32_t dataReferenceStatus() const;
    bool refreshDataReferenceStatus() const;
    // This entity shows an object of another drawing. Call this function after copying the data of that object.
    // `sourceTime` is the time at which the other drawing was last written.
    void markDataReferenceSynchronized(FILETIME sourceTime) const;
    // This entity shows an object of another drawing. Returns true if the last update didn't find that object, or if
    // the file of the other drawing doesn't exist.
    bool isDataReferenceSourceMissing() const;
    void setDataReferenceSourceMissing(bool missing) const {
        VyreImpEnt::ReferenceState& state = impForRead()->referenceState();
        state.sourceMissing = missing;
        if (missing) state.status = 0;  // the status was determined while the source still existed
    }

    void setDataReferenceUpdatePending(bool pending) { impForRead()->referenceState().updatePending = pending; }
    // This entity shows an object of another drawing. If an update is pending, copies the data of that object. Returns
    // whether the entity's data are up to date afterwards.
    bool applyPendingDataReferenceUpdate();
    // Copies the data of `source`, which must have the same class as this entity or a class derived from it.
    bool updateFromDataReferenceSource(VyreDbEntity* source);
    // This entity shows an object of another drawing. Makes the entity look for that object in the drawing `path` from
    // now on. Returns false if it already uses this drawing, or if the entity isn't in a drawing that has been saved.
    bool retargetDataReferenceSource(const CString& path);

    // --- fingerprints: hashes of the values that a property depends on (VyreFingerprintBuilder.h) ---
    // Fingerprints show which properties of the entity have changed since the fingerprints were stored.
    using Fingerprints = VyreImpEnt::Fingerprints;
    void refreshFingerprints(const std::set<std::int32_t>& properties) {
        impForWrite()->refreshFingerprints(properties);
    }
    void clearFingerprints() { impForWrite()->setFingerprints({}, true); }
    void removeFingerprints(const std::set<std::int32_t>& properties) { impForWrite()->removeFingerprints(properties); }
    void updateFingerprint(std::int32_t property, std::uint64_t value, bool recompute) {
        impForWrite()->updateFingerprint(property, value, recompute);
    }
    void setFingerprints(const Fingerprints& fingerprints, bool replace) {
        impForWrite()->setFingerprints(fingerprints, replace);
    }
    void getFingerprints(Fingerprints& fingerprints) const {
        assertReadEnabled();
        fingerprints = impForRead()->fingerprints();
    }
    bool isFingerprintChanged(std::int32_t property) const {
        assertReadEnabled();
        return impForRead()->isFingerprintChanged(property);
    }

    // ===== names =====
    // Returns the first entity that has this name and exactly this class, or the null id if there is none. A class may
    // call this to compute the names of its entities. The result may then ignore changes of other computed names.
    static OxDbObjectId findEntityByName(const OxRxClass* oxClass, const CString& name, OxDbDatabase* drawing);
    static VyreAtom getAtomAttribute(OxDbObjectId entity, std::uint32_t id, Quarn::ErrorStatus* status = nullptr);

    // ===== attributes =====
    // Appends the ids of the attributes that an entity has if the drawing contains no settings for its class.
    static void getDefaultAttributeIds(KivULongList& ids);
    // Register the names of the attributes that all entities share, and their type infos, which describe the permitted
    // values and their display.
    static void initAttributeAtoms();
    static void initAttributeTypeInfos();

    // Notifies the objects that watch the attribute. A class must call this when one of its values changes. If
    // `newValue` is empty, the watchers get the present value.
    void notifyAttributeChanged(const VyreAttribute& oldValue, const VyreAttribute& newValue);

    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    // Fails for most attributes if the entity is locked.
    bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) override;
    // Without `flag`, appends the ids of the entity's attributes. With `flag`, appends the ids of the attributes that
    // property-field codes can show within text. A class with attributes of its own must override both functions and
    // add the ids of these attributes. Overriding only one of them hides the other.
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;
    void getAttrIds(KivULongList& ids, const Key& key, bool flag) const override;
    bool hasAttribute(std::uint32_t id) const override;
    bool removeAttribute(std::uint32_t id) override;
    void addWatcher(std::uint32_t id, OxDbObjectId watcher) override { watchers_.add(id, watcher); }
    void removeWatcher(std::uint32_t id, OxDbObjectId watcher) override { watchers_.remove(id, watcher); }
    void attributeChanged(const VyreAttributeChange& change) override;
    // Returns false if the name contains invalid characters, or if another entity of the same class already has it.
    bool isValidName(const CString& name) const override;
    Quarn::ErrorStatus prepareForWrite(const KivULongList& changedIds) override;
    OxRxClass* objectClass() const override { return isA(); }
    const OxDbObject* asDbObject() const override { return this; }
    OxDbObject* asDbObject() override { return this; }
    bool getPropertySetValue(const CString& name, VyreAttribute& value) const override;

    // ===== parent node in the settings tree =====
    OxDbObjectId ownerId() const override { return KivDbEntity::ownerId(); }
    int setKey(VyreAtom name) override;
    void commandEndedUpdate(const std::uint64_t& context, std::uint64_t value) override;

    // ===== functions of the host and of the framework =====
    bool accept(VyreVisitors::VyreBaseVisitor& visitor) override { return acceptAs(*this, visitor); }
    Quarn::ErrorStatus audit(OxDbAuditInfo* info) override { return KivDbEntity::audit(info); }
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus subClose() override;
    Quarn::ErrorStatus subCancel() override;
    Quarn::ErrorStatus subErase(bool erasing) override;
    // Called after the entity has swapped its id with another object. Makes it the owner of the objects that it owned
    // under its former id.
    Quarn::ErrorStatus swapReferences(OxDbIdMapping& map) override;
    Quarn::ErrorStatus applyPartialUndo(OxDbDwgFiler* filer, OxRxClass* recorder) override;
    void highlightMarkers(const std::vector<std::int64_t>& markers) const override;
    void unhighlightMarkers(const std::vector<std::int64_t>& markers) const override;

protected:
    void subViewportDraw(OxGiViewportDraw* draw) override;
    Quarn::ErrorStatus subExplode(OxArray<void*>& entities) const override;
    Quarn::ErrorStatus subGetSubentPathsAtGsMarker(OxDb::SubentType type, std::int64_t marker, const OxGePoint3d& pick,
                                                   const OxGeMatrix3d& view,
                                                   OxArray<OxDbFullSubentPath>& paths) const override;
    Quarn::ErrorStatus subGetGsMarkersAtSubentPath(const OxDbFullSubentPath& path,
                                                   OxArray<std::int64_t>& markers) const override;
    using KivDbEntity::subGetGripPoints;
    Quarn::ErrorStatus subGetGripPoints(OxDbGripDataPtrArray& grips, double viewUnitSize, int gripSize,
                                        const OxGeVector3d& viewDirection, int flags) const override;
    void subGripStatus(OxDb::GripStat status) override;

public:
    Quarn::ErrorStatus subGetGripPointsAtSubentPath(const OxDbFullSubentPath& path, OxDbGripDataPtrArray& grips,
                                                    double viewUnitSize, int gripSize,
                                                    const OxGeVector3d& viewDirection, int flags) const override;
    Quarn::ErrorStatus subMoveGripPointsAtSubentPaths(const OxArray<OxDbFullSubentPath>& paths,
                                                      const OxArray<void*>& grips, const OxGeVector3d& offset,
                                                      int flags) override;
    Quarn::ErrorStatus subDeleteSubentPaths(const OxArray<OxDbFullSubentPath>& paths) override;
    void subSubentGripStatus(OxDb::GripStat status, const OxDbFullSubentPath& path) override;

private:
    void cancelReversedUpdate();

    AttributeWatchers watchers_;
    // All grips that the host has received since the user began to use the entity's grips. The host may ask for the
    // grips of several parts, one after the other, and uses all of them until the user has finished.
    mutable VyreEntityGrips grips_;
    bool updateRequested_ = false;
    bool updateRunning_ = false;
    bool userFlag_ = false;
    std::uint32_t requestedAt_ = 0;  // undo log's position when the pending update was requested; 0 if undo was off
};

extern template class VyreVersionedFrame<VyreDbEntity, KivDbEntity>;
