#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"

#include <QSet>

// A short table that a settings window edits whole. Saving writes the rows that were changed here and deletes
// those that were removed here; what another workstation has added meanwhile stays.
template <typename T>
class TSettingList : public TObjectList<T> {
public:
    TSettingList(const TRecordTable& Table, std::vector<TObjectColumn<T>> Columns)
        : TObjectList<T>(std::move(Columns)), FTable(Table)
    {}

    void Load()
    {
        this->Clear();
        FStored.clear();
        for (const auto Rows = OpenQuery("SELECT * FROM " + FTable.Name() + " ORDER BY ID"); !Rows->IsEof();
             Rows->Next()) {
            T& Item = this->Add();
            FTable.LoadFromDataSet(Item, *Rows);
            Item.SetModified(false);
            FStored.insert(Item.ID());
        }
    }

    void Save()
    {
        ChangeDatabase({lkSettings}, [this] { Write(); });
        FStored.clear();
        for (T& Item : *this) {
            Item.SetModified(false);
            FStored.insert(Item.ID());
        }
    }

    // Saves as a part of a larger saving: when that fails, everything here still counts as changed.
    void Write()
    {
        QSet<int> Removed = FStored;
        for (T& Item : *this) {
            Removed.remove(Item.ID());
            if (!Item.IsModified() && Item.ID() > 0)
                continue;
            if (!RecordExistsByKey(FTable.Name(), "ID", Item.ID()))
                Item.SetID(-1); // another workstation has deleted it meanwhile
            FTable.Store(Item);
        }
        for (int ID : Removed)
            FTable.Delete(ID);
    }

private:
    const TRecordTable& FTable;
    QSet<int> FStored;
};
