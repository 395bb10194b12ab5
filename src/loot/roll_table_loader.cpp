/*
 * Turns stored entries into tables that can be rolled, adding each entry to the table it names as
 * its parent. RollTableLoader reads all entries from one file. RollTablePages first reads a
 * manifest and then its pages one after another, from a stack that callers can add to while a page
 * is being read. Both build their tables with CreateRollTables(), which can run again to add
 * entries to existing tables. IsLoaded becomes true only after the last entries are in and
 * OnTableLoadComplete() has run.
 */
#include "loot/roll_table_loader.h"

#include "engine/base/contains.h"
#include "engine/base/log.h"

namespace game {

std::shared_ptr<RollTableBase> RollTableLoader::GetTable(const std::string& id) const {
    const auto* table = Tables.Find(id);
    return table ? *table : nullptr;
}

// ---- Loading ----

engine::TaskHandle RollTableLoader::LoadTableAsync() {
    if (!IsLoaded && !loading_) loading_ = Host().Start(Load());
    return loading_;
}

engine::Routine RollTableLoader::Load() {
    const std::string file = "roll/" + RollTableSourceFileName();
    const std::string text = co_await ReadTableFile(file);
    if (text.empty()) co_return;  // DataLoader has reported the error
    CreateRollTables(ParseEntries(text, file));
    OnTableLoadComplete();
    IsLoaded = true;
}

// Creates all tables first, because an entry can stand for a table that comes later in the file.
void RollTableLoader::CreateRollTables(const Entries& entries) {
    // A table that an earlier page created is kept, as a new one would lose its entries.
    for (const auto& entry : entries)
        if (!Tables.Contains(entry->ParentTableID))
            Tables[entry->ParentTableID] = std::make_shared<RollTableBase>(entry->ParentTableID);
    for (const auto& entry : entries)
        if (!CreateObject(*entry))
            engine::LogError("Failed to create item: " + entry->ObjectID + " of type: " + entry->ObjectType +
                             " with parent table: " + entry->ParentTableID);
    // Summed again from zero for all tables, because a later page can add entries to a table that
    // already has a total.
    for (const auto& [id, table] : Tables) {
        table->TotalWeight = 0;
        for (const auto& entry : table->Contents)
            if (entry->DropEnabled && !entry->AlwaysDrop) table->TotalWeight += entry->DropWeight;
    }
}

// ---- Entries ----

bool RollTableLoader::CreateObject(const RollTableObjectBaseData& data) {
    const auto table = GetTable(data.ParentTableID);
    if (!table) return false;
    switch (RollType::FromString(data.ObjectType)) {
        case RollType::NullValue:
        case RollType::Base:
            table->AddEntry(std::make_shared<RollTableObjectBase>(data));
            return true;
        case RollType::Value:
            table->AddEntry(std::make_shared<IntegerValueObject>(data));
            return true;
        case RollType::Prefab:
            table->AddEntry(std::make_shared<TemplateObject>(data));
            return true;
        case RollType::Table:
            // If the inner table isn't there, the entry is left out without an error. With pages,
            // the inner table must therefore be in the same page or in one read earlier.
            if (auto inner = GetTable(data.ObjectID))
                table->AddEntry(std::make_shared<RollTableReferenceObject>(data, std::move(inner)));
            return true;
        default:
            return false;
    }
}

// The parent table must exist, as the pointer isn't checked. ZXRollType also knows the names that
// CreateObject() handles, but here a Table entry would become a plain value, so such entries
// belong in CreateObject().
bool RollTableLoader::CreateGameObject(const RollTableObjectBaseData& data) {
    RollTableBase& table = *GetTable(data.ParentTableID);
    switch (ZXRollType::FromString(data.ObjectType)) {
        case ZXRollType::Invalid:
            return false;
        case ZXRollType::EnlistTable:  // skipped: the game no longer has these tables
            return true;
        case ZXRollType::GachaTable: {
            if (!dynamic_cast<const ZXRollTableGachaObjectData*>(&data)) return false;
            if (auto inner = GetTable(data.ObjectID))
                table.AddEntry(std::make_shared<GachaTableReferenceObject>(data, std::move(inner)));
            return true;
        }
        case ZXRollType::MonsterDrop: {
            const auto* monster = dynamic_cast<const ZXRollTableMonsterObjectData*>(&data);
            if (monster) table.AddEntry(std::make_shared<MonsterRewardTableObject>(*monster));
            // False if the entry came without the data that its type needs; nothing was added
            // then.
            return monster;
        }
        case ZXRollType::Quest: {
            const auto* quest = dynamic_cast<const ZXRollTableQuestObjectData*>(&data);
            if (quest) table.AddEntry(std::make_shared<QuestTableObject>(*quest));
            return quest;
        }
        default:
            table.AddEntry(std::make_shared<IntegerValueObject>(data));
            return true;
    }
}

// ---- Pages ----

engine::Routine RollTablePages::Load() {
    const std::string file = "roll/" + RollTableSourceFileName();
    const std::string text = co_await ReadTableFile(file);
    if (text.empty()) co_return;  // DataLoader has reported the error
    Manifest.DataList = ParseDataList<ManifestFileHashInfo>(text, file);
    // Reversed, since pages are taken from the back: for pages A, B, C the stack is C, B, A, and A
    // is read first.
    StreamStack.assign(Manifest.DataList.rbegin(), Manifest.DataList.rend());
    ManifestPopulated = true;
    Host().Start(StreamDataChunks());
}

engine::Routine RollTablePages::StreamDataChunks() {
    while (!StreamStack.empty()) {
        // Copied, because the element is removed at once and the stack can grow while the read
        // below is waiting.
        const ManifestFileHashInfo page = StreamStack.back();
        StreamStack.pop_back();
        // A page that was brought forward is on the stack twice, and its second turn is skipped
        // here.
        if (IsCompleted(page.Filename)) continue;
        const std::string text = co_await ReadTableFile(page.Filename);
        if (!text.empty()) CreateRollTables(ParseEntries(text, page.Filename));
        // Also marks a page that couldn't be read, or WaitFor() would never end for it. This comes
        // after the tables are built, so that whoever waited for the page finds them.
        CompletedManifestEntries.push_back(page);
    }
    OnTableLoadComplete();
    IsLoaded = true;
}

bool RollTablePages::IsCompleted(const std::string& filename) const {
    return engine::Contains(CompletedManifestEntries, filename, &ManifestFileHashInfo::Filename);
}

void RollTablePages::BringForward(const ManifestFileHashInfo& page) {
    if (!IsCompleted(page.Filename)) StreamStack.push_back(page);
}

// An empty handle means that the page is either unknown or already completed, so there is nothing
// to wait for.
engine::TaskHandle RollTablePages::WaitOnPrioritiseDataPage(const std::string& pageName) {
    const auto page = std::ranges::find(Manifest.DataList, pageName, &ManifestFileHashInfo::PageName);
    if (page == Manifest.DataList.end() || IsCompleted(page->Filename)) return {};
    BringForward(*page);
    return Host().Start(WaitFor(page->Filename));
}

// The name is taken by value, because the coroutine can outlive the string of its caller.
engine::Routine RollTablePages::WaitFor(std::string filename) {
    co_await engine::Until([this, filename] { return IsCompleted(filename); });
}

void RollTablePages::PrioritiseDataPage(const std::string& filename) {
    const auto page = std::ranges::find(Manifest.DataList, filename, &ManifestFileHashInfo::Filename);
    if (page != Manifest.DataList.end()) BringForward(*page);
}

// The result points into Manifest.DataList, so it is valid only until that list is filled again.
// It is null if no page lists the PID.
const ManifestFileHashInfo* RollTablePages::GetManifstInfoForPID(int pid) const {
    const auto page = std::ranges::find_if(Manifest.DataList, [&](const auto& info) { return info.Lists(pid); });
    return page == Manifest.DataList.end() ? nullptr : &*page;
}

}  // namespace game
