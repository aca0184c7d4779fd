#pragma once

#include "Src/nomenclatures/records/RecordsForm.h"
#include "Src/nomenclatures/suppliers/SuppliersNomDetailForm.h"
#include "Src/reports/NomenclatureReport.h"
#include "Src/reports/Reports.h"

class TSuppliersNomForm : public TRecordsForm<TSupplier, TSuppliersNomDetailForm> {
    Q_OBJECT
    CONTROL(TGrid, dgrSuppliers,
            {
                {"ID", "Код", 6},
                {"STICKER", "Стикер", 8},
                {"NAME", "Наименование", 36, Count("0 доставчици|1 доставчик")},
                {"BULSTAT", "ЕИК", 12},
                {"TEL", "Телефон", 15},
                {"ADDRESS", "Адрес", 34},
                {"IS_NZOK_SUPPLIER", "НЗОК", 7, CheckBox()},
            });
    ACTION(acSupplierArticles, "С&токи", "");

public:
    explicit TSuppliersNomForm(QWidget* Owner = nullptr) : TRecordsForm("Доставчици", Owner)
    {
        List(dgrSuppliers, "SELECT * FROM SUPPLIER WHERE ID > 0", "NAME", {acSupplierArticles});
    }

protected:
    void PrintRows() override
    {
        PreviewList("Доставчици", TNomenclatureReportContext::Suppliers, ServedGrid());
    }

private:
    void acSupplierArticlesExecute() { OpenSupplierCatalogue(Records()["ID"].AsInteger()); }
};
