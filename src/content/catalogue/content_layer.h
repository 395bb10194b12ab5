#pragma once
// The catalogue of the game: records of what players can meet, own, win or buy, with a table for each kind of record.
// Records are found by their number, the PID.
//
//   const ContentGachaData* gacha = ContentLayer::GetDataObject<ContentGachaData>(pid);
//   for (const auto& [pid, rune] : ContentLayer::GetTableContents<ContentRuneData>()) ...
//
// The kinds are declared in the other headers of this folder. Until the game has loaded, tables can be missing or
// empty: see IsInitialised, and IsLoaded of each table. Tests fill the catalogue by hand:
//
//   ContentLayer::Instance()->AddTable<ContentRuneData>().Add(5).Rarity = ContentRarity::Rare;

#include <typeindex>

#include "content/catalogue/content_table.h"
#include "core/base/singleton.h"

namespace game {

class ContentLayer final : public MonoSingleton<ContentLayer> {
public:
    bool IsInitialised = false;  // all tables are loaded

    // Returns null if there is no table for this kind, or if it hasn't been added yet.
    template <class T>
    static ContentTable<T>* GetTable() {
        return static_cast<ContentTable<T>*>(FindTable(typeid(T)));
    }
    template <class T>
    static bool IsTableLoaded() {
        const ContentTableBase* table = FindTable(typeid(T));
        return table && table->IsLoaded;
    }
    template <class T>
    static const ContentTable<T>::Contents& GetTableContents() {
        static const typename ContentTable<T>::Contents nothing;
        const ContentTable<T>* table = GetTable<T>();
        return table ? table->ContentData : nothing;
    }

    // Returns null if there is no such record.
    template <class T>
    static const T* GetDataObject(unsigned pid) {
        const ContentTable<T>* table = GetTable<T>();
        return table ? table->GetObject(pid) : nullptr;
    }
    // Takes the name of the kind, as ZXObjectType::GetContentType returns it.
    static const ContentDataObject* GetDataObject(std::string_view type, unsigned pid);
    // Searches the tables of all kinds.
    static const ContentDataObject* GetDataObject(unsigned pid);

    // Loads all tables from their files.
    engine::Routine LoadContentData();
    // Replaces records with their variants for the player's groups. Call it once these groups are known; it waits until
    // all tables are loaded.
    engine::Routine ApplyCohortData();

    // By kind of record. Look-ups that don't know the kind search the tables in this order.
    engine::OrderedMap<std::type_index, std::unique_ptr<ContentTableBase>> ContentTables;

    // Returns the table for a kind of record. Adds an empty one if there is none.
    template <class T, class Table = ContentTable<T>>
    Table& AddTable() {
        auto& table = ContentTables[typeid(T)];
        if (!table) table = std::make_unique<Table>();
        return static_cast<Table&>(*table);
    }

    DESCRIBE(ContentLayer)

private:
    engine::Routine LoadContentTable(ContentTableBase* table, std::string path);
    static ContentTableBase* FindTable(std::type_index type);
};

}  // namespace game
