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

// An entity's grip: what the host gets, and the object that it belongs to. The entity alone frees it.
struct VyreEntityGrip {
    // `grips.emplace_back(std::make_unique<KivGrip>(point, *this))`
    template <class Grip>
    explicit VyreEntityGrip(std::unique_ptr<Grip> made) : hostRecord(made->hostRecord()) {
        hostRecord->dispose = [](OxDbGripData*) {};
        grip = std::move(made);
    }

    std::unique_ptr<OxRxObject> grip;
    OxDbGripData* hostRecord = nullptr;
};
using VyreEntityGrips = std::vector<VyreEntityGrip>;

// An entity as a bin. A bin always has a drawing, and the host's `database` may be null: so they are two operations.
class VyreEntityBin : public VyreITreeoidObject {
public:
    // The working drawing when the entity is in none.
    virtual OxDbDatabase* databaseOrWorking() const = 0;
    OxDbDatabase* database() const final { return databaseOrWorking(); }
};

// The root of all graphical objects of the product: the half of an entity that the host knows. It opens, files, draws
// and erases it; the data lie in the other half, VyreImpEnt.
//
// As a bin it gives every entity the same attributes: name, description, layer, style, colour and so on come from the
// entity itself, everything else from what was stored. So the palette, expressions and texts need not know its class.
//
//     class VyreDbRoadSign : public VyreDbBridgeImpl<VyreDbEntity, RoadSignImp> {  // VyreDbBridgeImpl.h
//         VYRE_DECLARE_CLASS(VyreDbRoadSign);                                      // frame/base/ClassRegistration.h
//     …
//     NewObject sign(std::make_unique<VyreDbRoadSign>());
//     if (const auto status = transAddToModelSpace(sign.get(), drawing)) return status;  // Utils/TransactionHelpers.h
//     sign->setDouble(kHeight, 2.5);                                                     // with undo
//     return sign.keep();
//
// The name of every entity class begins with "VyreDb": by that a purge knows what is the product's. Others would stay
// and lose their styles.
//
// Most classes override no more than these:
//
// | drawTo (framework/KivStreams.h), collectGripRecords | how it looks, where users drag it |
// | subTransformBy, subMoveGripPointsAt | how it moves |
// | updateImplementation | what follows from its data; runs when it is closed after `markModified` |
// | getBaseClassName | the class name under which it is published; VyreOwnAttributes.h already overrides it |
//
// VyreOwnAttributes.h gives a class attributes of its own. One that is worked out is stored by `updateImplementation`;
// one that must be asked for each time overrides `getAttribute`. Data beside the attributes stand in the implementation
// (VyreOwnFields.h). What follows from other objects is the work of an action body (assoc/VyreDbAssocActionBody.h),
// which goes along into files and copies.
//
// Both halves are open together: check access in the one, read and write in the other.
class VyreDbEntity : public VyreTypedOpen<VyreDbEntity, VyreVersionedFrame<VyreDbEntity, KivDbEntity>>,
                     public VyreEntityBin,
                     public VyreVisitors::VyreBaseVisitable<bool>,
                     public VyreIntersectGeometrySource {
    VYRE_DECLARE_CLASS(VyreDbEntity);

    // Classes with an implementation of their own ask for none here and attach theirs.
    explicit VyreDbEntity(bool noImplementation = false);
    ~VyreDbEntity() override;

    // Neither checks access. Null until one is attached.
    const VyreImpEnt* impForRead() const { return static_cast<const VyreImpEnt*>(KivDbEntity::impForRead()); }
    VyreImpEnt* impForWrite() { return static_cast<VyreImpEnt*>(KivDbEntity::impForWrite()); }

    using KivDbEntity::database;
    OxDbDatabase* databaseOrWorking() const override;

    // ===== the operations that product classes override, in the interface's order =====

    // --- the settings that all entities of a class share, kept in the class's node ---
    // Only for modules that make such nodes themselves. `version`: what the node was last brought to.
    virtual void initGeneralAttributes(IVyreAttributeBin& node, OxRxClass* oxClass, int version);
    // Adds what a new node lacks, or one of an older release of VyrevBase.
    virtual void initGeneralAttributeDisplayNames(IVyreAttributeBin& node, std::int16_t version);
    virtual void beforeClassNodeSave(IVyreAttributeBin& /*node*/, std::int16_t /*version*/) {}

    // --- attributes ---
    virtual bool readAttribute(VyreAttribute& attribute) const { return getAttribute(attribute); }
    virtual void reserved5() {}
    // The general ids, each with the default key.
    virtual void collectAttributeValues(KivULongList& ids, std::vector<Key>& keys) const;
    virtual void enumerateGeneralAttributeIds(KivULongList& ids) const;
    // The root settings node of the drawing.
    virtual OxDbObjectId getDrawingSettings() const;
    // What is kept with the entity, without anything worked out. False for table keys.
    virtual bool getStoredAttribute(VyreAttribute& attribute, const Key& key) const;
    // Every change of a stored value comes through here. Watchers hear only what the class tells them then.
    virtual bool setStoredAttribute(const VyreAttribute& attribute, const Key& key);
    virtual void setName(VyreAtom name);
    virtual void setDescription(const CString& description);
    // Puts the entity's values in place of the template's field codes. `storeAsName`: the entity is called so from now.
    virtual void applyNameTemplate(CString& text, const CString& nameTemplate, bool storeAsName);
    virtual Quarn::ErrorStatus reserved14() { return Quarn::eNotImplementedYet; }
    virtual Quarn::ErrorStatus getStyleName(CString& name) const;
    // Makes the layer when it's missing. "*" stands for the entity's name.
    virtual void setLayerByName(const CString& name, const CString& templateLayer, bool useClassDefaults);

    // --- style, site and tree; an entity that has none of them refuses a change with `eNotImplementedYet` ---
    virtual Quarn::ErrorStatus setStyleId(OxDbObjectId /*style*/) { return Quarn::eNotImplementedYet; }
    virtual Quarn::ErrorStatus setSiteId(OxDbObjectId /*site*/) { return Quarn::eNotImplementedYet; }
    // A tree node that isn't its owner has taken the entity as a child.
    virtual Quarn::ErrorStatus setTreeParent(const OxDbObjectId& /*node*/) { return Quarn::eNotImplementedYet; }
    virtual Quarn::ErrorStatus reserved20() { return Quarn::eNotImplementedYet; }
    virtual Quarn::ErrorStatus reserved21() { return Quarn::eNotImplementedYet; }
    virtual Quarn::ErrorStatus reserved22() { return Quarn::eNotImplementedYet; }
    // Adds the ids that others must follow when they change.
    virtual Quarn::ErrorStatus fillObjectIdNotification(KivDbObjectIdNotificationData& record) const;
    // The key of the table entries that belong to a part of the entity.
    virtual void getDefaultAttributeKey(const OxDbFullSubentPath& part, Key& key) const;
    virtual Quarn::ErrorStatus reserved25() { return Quarn::eNotImplementedYet; }
    virtual Quarn::ErrorStatus reserved26() { return Quarn::eNotImplementedYet; }
    virtual bool queryCapability(void* /*argument*/, bool& capable) const { return capable = true; }
    virtual Quarn::ErrorStatus reserved28() { return Quarn::eNotImplementedYet; }
    virtual OxDbObjectId getStyleId() const { return {}; }
    virtual OxDbObjectId getSiteId() const { return {}; }
    virtual std::int32_t getSubEntGsMarker() const { return 0; }
    virtual std::int32_t getSecondMarker() const { return 0; }  // attribute 0x100101F

    // --- what the property palette asks about one attribute ---
    virtual void getAttributeIds(KivULongList& ids, const Key& key) const { getAttrIds(ids, key, false); }
    virtual bool isLocked(std::uint32_t id, const Key& key) const;
    // Has no value.
    virtual bool isAttributeReadOnly(std::uint32_t id, const Key& key) const;
    virtual bool removeAttribute(std::uint32_t id, const Key& key);
    // May be left without a value.
    virtual bool isAttributeValueSet(std::uint32_t id, const Key& key) const;
    // The text of an attribute without a value.
    virtual CString getAttributeValueText(std::uint32_t id, const Key& key) const;
    virtual bool hasAttribute(std::uint32_t id, const Key& key) const;
    virtual bool reserved40() const { return false; }
    // A place and a category that differ from those of the attribute's type info.
    virtual bool getAttributeResourceId(std::uint32_t id, std::uint32_t& weight) const;
    virtual bool getAttributeResourceId2(std::uint32_t id, std::uint32_t& category) const;
    virtual void getFeatureParameters(std::vector<VyreFeatureParameter>& /*parameters*/) const {}
    virtual void getAttributeUnitInfo(const VyreFeatureParameter& parameter, std::int32_t& unit, CString& text) const;
    virtual VyreParameterDynamicProperty* createParameterDynamicProperty(const VyreFeatureParameter& parameter) const;

    virtual void beginRegen(bool /*standard*/) {}
    virtual void endRegen(bool /*standard*/) {}
    virtual void* reserved48() { return nullptr; }
    // Other than 0: its labels can't be edited.
    virtual std::int32_t getLabelMarkerState() const { return 0; }
    virtual void* reserved50() { return nullptr; }
    virtual void* reserved51() { return nullptr; }
    // How many drawing units stand for one on paper.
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
    // Its GUID, its version, and whether it belongs to a project.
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
    // Other than 0: the host asks for plain grip points.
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
    // The layer is locked afterwards in any case.
    virtual Quarn::ErrorStatus eraseOnLockedLayer();
    // Begins a single undo record of the entity.
    virtual void recordUndoClass();
    virtual void reserved80() {}
    virtual void resubscribeToDrawingSettings() { subscribeToDrawingSettings(); }
    virtual std::int64_t reserved82() const { return 0; }
    // Tells whoever watches data references.
    virtual void notifyDataReferenceChanged(bool removed);
    virtual void assertWriteEnabledHook() { assertWriteEnabled(true, true); }
    virtual std::int64_t reserved85() const { return impForRead()->reserved6(); }
    virtual std::int64_t reserved86() { return impForWrite()->reserved7(); }

    // --- viewports: the key is that of the viewport's object, else its window's number ---
    // Told before the entity is drawn in one.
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

    // --- updates: what follows from the entity's data is brought up to date as it is closed ---
    void markModified() override;
    virtual void runPendingUpdate();
    virtual void updateImplementation() { impForWrite()->updateImplementation(); }

    // What the document server's add-in answers to whoever wants to delete the object; 0 without it.
    static std::int32_t confirmDeleteHook(OxDbObject* object);
    virtual bool checksDocumentManagementOnErase() const { return false; }
    // Under this name the entity is published to other drawings.
    virtual CString getBaseClassName() const;
    // True when the entity's shortcut lies in the document store; the user is told so.
    virtual bool warnIfDocumentManagedSource();
    virtual bool getDependentFiles(std::vector<VyreDependentFile>& files, bool useRelativePath) const;
    // These point the reference at another source drawing when it is meant: by a list of handles, or by its id.
    virtual bool retargetByHandleList(const VyreFileRetarget& record);
    virtual bool retargetByReferenceId(const VyreFileRetarget& record);
    virtual bool reserved103() const { return false; }

    virtual bool setParentFolderId(OxDbObjectId folder) { return impForWrite()->setParentFolderId(folder); }
    virtual Quarn::ErrorStatus applyDataSourceMapping(OxDbObjectId mapping);
    // The entity looks otherwise after a change of the drawing's scale or unit.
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
    // These two and the object's GUID record no undo.
    void raiseProjectObjectEditCount() { impForWrite()->addToProjectObjectEditCount(1); }
    void lowerProjectObjectEditCount() { impForWrite()->addToProjectObjectEditCount(-1); }
    const GUID& objectGuid() const { return impForRead()->objectGuid(); }
    void setObjectGuid(const GUID& guid) { impForWrite()->setObjectGuid(guid); }
    OxDbObjectId getParentFolderId() const { return impForRead()->parentFolderId(); }
    bool hasParentEntity() const;
    OxDbObjectId parentEntityId() const;
    CString layerName() const { return layer(); }

    Quarn::ErrorStatus getOffset(std::uint32_t id, OxGeVector3d& offset, bool& flag) const;
    // Records no undo either.
    Quarn::ErrorStatus setOffset(std::uint32_t id, const OxGeVector3d& offset, bool flag);

    // --- data references: entities that show an object of another drawing ---
    //
    //     sign->setDataReferenceFlags(true, false, true);
    //     sign->setDataShortcutKey(key, true);  // what it shows
    //
    // A flag says that it is one or, in a form that older versions can read, an attribute.
    bool isDataReference() const { return impForRead() && impForRead()->isDataReference(); }
    bool hasDataReferenceFlag() const { return impForRead()->hasFlag(VyreImpEnt::kIsDataReference); }
    bool hasDataReferenceAttribute() const;
    bool isWorkspaceReference() const;
    bool isAnyReference() const { return isDataReference() || isWorkspaceReference(); }
    void setDataReferenceFlags(bool isReference, bool attributeValue, bool markPending);
    const VyreDataShortcutKey* dataShortcutKey() const { return impForRead()->dataShortcutKey(); }
    // A key that names another source than before makes the present data old.
    void setDataShortcutKey(const VyreDataShortcutKey& key, bool markPending);

    // 1 up to date, or nothing is known of the source; 2 the source drawing has changed since; 3 the source isn't as it
    // was, or not there. Worked out once, then again by `refresh…`, which answers whether it is 3. It asks for the file
    // on this machine: `VyreStovraManager::getLatestFile` brings it up to date with the server.
    std::uint32_t dataReferenceStatus() const;
    bool refreshDataReferenceStatus() const;
    // The data are those of a source drawing that was last written then.
    void markDataReferenceSynchronized(FILETIME sourceTime) const;
    // Also true when the source drawing's file is gone.
    bool isDataReferenceSourceMissing() const;
    void setDataReferenceSourceMissing(bool missing) const {
        VyreImpEnt::ReferenceState& state = impForRead()->referenceState();
        state.sourceMissing = missing;
        if (missing) state.status = 0;  // what it was is known of the source that was there
    }

    void setDataReferenceUpdatePending(bool pending) { impForRead()->referenceState().updatePending = pending; }
    // Answers whether the reference is in step with its source afterwards.
    bool applyPendingDataReferenceUpdate();
    // Takes over the data of an entity of the same class, or of one derived from it.
    bool updateFromDataReferenceSource(VyreDbEntity* source);
    // Another drawing becomes the source; the shortcut of a published object stays. False when it is the present one.
    bool retargetDataReferenceSource(const CString& path);

    // --- fingerprints of single properties (VyreFingerprintBuilder.h), to see later what has changed ---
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
    // The first entity of exactly this class that has the name; null when there is none.
    static OxDbObjectId findEntityByName(const OxRxClass* oxClass, const CString& name, OxDbDatabase* drawing);
    static VyreAtom getAtomAttribute(OxDbObjectId entity, std::uint32_t id, Quarn::ErrorStatus* status = nullptr);

    // ===== attributes =====
    // Of every entity whose class has no settings.
    static void getDefaultAttributeIds(KivULongList& ids);
    // Registers the attributes that all entities share.
    static void initAttributeAtoms();
    static void initAttributeTypeInfos();

    // Calls the watchers of the attribute; the class does it where its values change. Without a new value they get the
    // present one.
    void notifyAttributeChanged(const VyreAttribute& oldValue, const VyreAttribute& newValue);

    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    // A locked entity refuses most changes.
    bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) override;
    // What has a value; the second list also what could have one. Overriding one hides the other: add ids to both.
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;
    void getAttrIds(KivULongList& ids, const Key& key, bool flag) const override;
    bool hasAttribute(std::uint32_t id) const override;
    bool removeAttribute(std::uint32_t id) override;
    void addWatcher(std::uint32_t id, OxDbObjectId watcher) override { watchers_.add(id, watcher); }
    void removeWatcher(std::uint32_t id, OxDbObjectId watcher) override { watchers_.remove(id, watcher); }
    void attributeChanged(const VyreAttributeChange& change) override;
    // Also not the name of another entity of the class.
    bool isValidName(const CString& name) const override;
    Quarn::ErrorStatus prepareForWrite(const KivULongList& changedIds) override;
    OxRxClass* objectClass() const override { return isA(); }
    const OxDbObject* asDbObject() const override { return this; }
    OxDbObject* asDbObject() override { return this; }
    bool getPropertySetValue(const CString& name, VyreAttribute& value) const override;

    // ===== tree =====
    OxDbObjectId ownerId() const override { return KivDbEntity::ownerId(); }
    int setKey(VyreAtom name) override;
    void commandEndedUpdate(const std::uint64_t& context, std::uint64_t value) override;

    // ===== the host's and the framework's operations =====
    bool accept(VyreVisitors::VyreBaseVisitor& visitor) override { return acceptAs(*this, visitor); }
    Quarn::ErrorStatus audit(OxDbAuditInfo* info) override { return KivDbEntity::audit(info); }
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus subClose() override;
    Quarn::ErrorStatus subErase(bool erasing) override;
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
    AttributeWatchers watchers_;
    // Of all questions until gripping ends: the host may ask for one part after the other.
    mutable VyreEntityGrips grips_;
    bool updateRequested_ = false;
    bool updateRunning_ = false;
    bool userFlag_ = false;
};

extern template class VyreVersionedFrame<VyreDbEntity, KivDbEntity>;
