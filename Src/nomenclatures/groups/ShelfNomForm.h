#pragma once

#include "Src/nomenclatures/groups/Shelf.h"
#include "Src/nomenclatures/records/RecordEditForm.h"
#include "Src/nomenclatures/records/RecordsForm.h"
#include "Src/reports/NomenclatureReport.h"
#include "Src/reports/Reports.h"

class TShelfEditForm : public TRecordEditForm {
    Q_OBJECT
    CONTROL(TDVObjectEdit, edName, "NAME");
    CONTROL(TDVObjectEdit, edDescription, "DESCRIPTION");

public:
    explicit TShelfEditForm(TShelf& Shelf, QWidget* Owner = nullptr) : TRecordEditForm("Рафт", Shelf, Owner)
    {
        Edit(Shelf);
        LayRecord({{"Наименование:", edName}, {"Описание:", edDescription}});
    }
};

class TShelfNomForm : public TRecordsForm<TShelf, TShelfEditForm> {
    Q_OBJECT
    CONTROL(TGrid, dgrShelves,
            {{"NAME", "Рафт", 24, Count("0 рафта|1 рафт")}, {"DESCRIPTION", "Описание", 50}});

public:
    explicit TShelfNomForm(QWidget* Owner = nullptr) : TRecordsForm("Рафтове", Owner)
    {
        List(dgrShelves, "SELECT * FROM SHELF WHERE ID > 0", "NAME");
    }

protected:
    void PrintRows() override { PreviewList("Рафтове", TNomenclatureReportContext::Shelves, ServedGrid()); }
};
