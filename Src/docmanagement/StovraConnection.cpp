/*
 * Keeps the manager's record of the server connection: the connected flag, the root folder, the
 * texts of the connection and the shared working folder state. `startConnection` stores details
 * that its caller passes, while `checkConnection` asks the add-in to connect; both then read the
 * root folder. `disconnect` tells the add-in, and `resetConnection` puts the fields back to their
 * unconnected values, with -1 as the root folder id.
 */
#include "docmanagement/InteractionFlagsScope.h"
#include "docmanagement/WorkingFolder.h"

void VyreStovraManager::readRootFolder() {
    const StovraFolderRecord root = VyreStovraInterface::getRootFolder();
    setRootFolderInfo(root.id, root.path, root.name);
}

bool VyreStovraManager::startConnection(const CString& text1, void*, const CString& text2, const CString& text3,
                                        const std::int64_t* value, bool flag) {
    try {
        // Set before the root folder is read, because `disconnect` does nothing while this flag is
        // false and would skip the add-in in the branch below.
        connected_ = true;
        const StovraFolderRecord root = VyreStovraInterface::getRootFolder();
        if (root.id == -1) {
            disconnect();
            connected_ = false;
            return false;
        }
        setRootFolderInfo(root.id, root.path, root.name);
        connectionText1_ = text1;
        connectionText2_ = text2;
        connectionText3_ = text3;
        connectionValue_ = value ? *value : -1;
        connectionFlag_ = flag;
        workingFolderState().workingFolder = {};
        workingFolderState().isFromServer = false;
        return connected_ = true;
    } catch (...) {
        return connected_ = false;
    }
}

bool VyreStovraManager::checkConnection() {
    return resultOrStovraFailure(false, false, [&] {
        // Cleared first, so that the manager counts as disconnected if the connect slot throws.
        connected_ = false;
        connected_ = stovraSlots.connectSlot.orElse(false);
        if (connected_) {
            const InteractionFlagsScope quiet(*this);
            readRootFolder();
        }
        return connected_;
    });
}

bool VyreStovraManager::updateRootFolder() {
    return resultOrStovraFailure(false, false, [&] {
        if (!stovraSlots.stovraSlot4888.orElse(true)) return false;
        if (connected_) readRootFolder();
        return true;
    });
}

void VyreStovraManager::disconnect() {
    if (!connected_) return;
    try {
        stovraSlots.disconnectSlot.orElse(0);
    } catch (const VyreProxy::Exception&) {
        // Only this exception resets the fields here. After a normal return `connected_` is not
        // changed by this function, so `startConnection` clears it itself.
        resetConnection();
    } catch (const VyreEllipsis&) {
    }
}

void VyreStovraManager::resetConnection() {
    connected_ = false;
    setRootFolderInfo(-1, {}, {});
    connectionState_ = 0;
    connectionText1_ = connectionText2_ = connectionText3_ = {};
    connectionValue_ = -1;
    workingFolderState().workingFolder = {};
    workingFolderState().isFromServer = false;
}

// Changes the state as well as reading it: on a connected manager the first call turns 0 into 2
// and returns true. Other values stay, so -1 gives false, and that is the case
// `isConnectionRestricted` looks for.
bool VyreStovraManager::isConnectionStateDecided() {
    if (!connected_) return false;
    if (connectionState_ == 0) connectionState_ = 2;
    return connectionState_ == 2;
}

bool VyreStovraManager::isConnectionRestricted() {
    return connected_ && !isConnectionStateDecided() && connectionState_ == -1;
}

bool VyreStovraManager::isLoggedIn(bool refresh) {
    if (refresh) connected_ = stovraSlots.isLoggedInSlot.orElse(connected_);
    return connected_;
}

// The third text comes before the second in the parameter list. All three have the same type, so
// the compiler does not notice swapped arguments.
bool VyreStovraManager::getConnectionTexts(CString& text1, CString& text3, CString& text2) const {
    text1 = connectionText1_;
    text3 = connectionText3_;
    text2 = connectionText2_;
    return true;
}

const char16_t* VyreStovraManager::getConnectedText() const {
    return connected_ ? connectionText1_.GetString() : u"";
}

void VyreStovraManager::getRootFolderInfo(std::int64_t& id, CString& path, CString& name) const {
    id = rootFolderId_;
    path = rootFolderPath_;
    name = rootFolderName_;
}

void VyreStovraManager::setRootFolderInfo(std::int64_t id, const CString& path, const CString& name) {
    rootFolderId_ = id;
    rootFolderPath_ = path;
    rootFolderName_ = name;
}
