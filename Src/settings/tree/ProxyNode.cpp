/*
 * Finds the list of children inside the raw record of a settings node that the host holds as a
 * proxy, and adds entries to it. The constructor copies the record and notes where the child count
 * starts (count_) and where the last child ends (end_). add() splices new children in at these
 * offsets, so it returns false if the constructor couldn't parse the record.
 */
#include "settings/tree/ProxyNode.h"

#include <algorithm>

#include "database/OxDbProxy.h"
#include "dbobject/base/VersionedFiling.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "settings/tree/TreeById.h"

ProxyNode::ProxyNode(OxDbObjectId id) : id_(id) {
    const SmartObject<OxDbProxyObject> proxy(id);
    if (!proxy) return;
    DwgRecorder recorder(record_, OxDbDwgFiler::kCopyFiler, id.database());
    if (proxy->dwgOutFields(&recorder)) return;
    // The node's own data are the last bytes of the full record. std::min keeps last() within the
    // span.
    const auto own = record_.bytes().last(std::min(proxy->record().size(), record_.size()));
    DwgPlayer filer(own, record_.ids(), OxDbDwgFiler::kCopyFiler, id.database(), nullptr);

    std::int16_t version = 0;
    if (filer.readInt16(version) || version > vyreCurrentObjectVersion()) return;
    CString name;
    VyreAtom().dwgIn(&filer, version);
    filer.readText(name);
    // Offset of the child count in the whole record and not in `own`. This works because both end
    // at the same byte.
    const std::size_t start = record_.size() - filer.remaining();
    std::uint32_t count = 0;
    std::vector<Child> children;
    for (filer.readUInt32(count); count && !filer.filerStatus(); --count) {
        Child child;
        filer.readSoftOwnershipId(child.id);
        if (child.key.dwgIn(&filer, version) || child.id.isNull()) continue;
        if (child.key.isNull()) child.key = getTreeNodeKey(child.id);
        children.push_back(child);
    }
    if (filer.filerStatus()) return;
    count_ = start;
    end_ = record_.size() - filer.remaining();
    children_ = std::move(children);
}

bool ProxyNode::add(const std::vector<Child>& added) {
    const SmartObject<OxDbProxyObject> proxy(end_ ? id_ : OxDbObjectId(), OxDb::kForWrite);
    if (!proxy) return false;
    DwgRecord changed;
    DwgRecorder recorder(changed, OxDbDwgFiler::kCopyFiler, id_.database());
    DwgPlayer former(record_.bytes().subspan(count_), record_.ids(), OxDbDwgFiler::kCopyFiler, id_.database(), nullptr);
    std::uint32_t count = 0;
    former.readUInt32(count);
    // Reading the old count shows how many bytes it takes, so that it can be left out below. With
    // 3 children and 2 added, 5 is written in its place.
    const std::size_t first = record_.size() - former.remaining();
    recorder.writeRecord(record_.bytes().first(count_));
    recorder.writeUInt32(count + static_cast<std::uint32_t>(added.size()));
    recorder.writeRecord(record_.bytes().subspan(first, end_ - first));
    for (const Child& child : added) {
        recorder.writeSoftOwnershipId(child.id);
        child.key.dwgOut(&recorder, vyreCurrentObjectVersion());
    }
    const std::size_t end = changed.size();
    recorder.writeRecord(record_.bytes().subspan(end_));

    proxy->assertWriteEnabled();
    DwgPlayer player(changed, OxDbDwgFiler::kCopyFiler, id_.database());
    if (recorder.filerStatus() || proxy->dwgInFields(&player)) return false;
    // Happens only after the proxy has accepted the new record. count_ stays right, because the
    // bytes before it are unchanged.
    record_.swap(changed);
    end_ = end;
    children_.insert(children_.end(), added.begin(), added.end());
    return true;
}
