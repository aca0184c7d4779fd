#pragma once

#include "Platform/data/MemTable.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/shared-ui/lists/GridForm.h"

// The suppliers whose files count an article in a measure of
// their own. The article gets the list when the user confirms.
class TSupplierAutoDelMeasureForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrSupplierAutoDelMeasures,
            {{"MEASURE_NAME", "Мярка", 20}, {"SUPPLIER_NAME", "Доставчик", 40}});

public:
    ACTION(acAdd, "Добави", "F5");
    ACTION(acEdit, "Редактирай", "F6");
    ACTION(acDelete, "Изтрий", "F8");
    ACTION(acOK, "Потвърди", "Ctrl+Return");
    ACTION(acCancel, "Откажи", "Esc");

    explicit TSupplierAutoDelMeasureForm(TArticle& Article, QWidget* Owner = nullptr);

private:
    void acAddExecute() { EditEntry(-1); }
    void acEditExecute() { EditEntry(FTable["SUPPLIER_ID"].AsInteger()); }
    void acDeleteExecute();
    void acOKExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    void EditEntry(int SupplierID); // -1 for a new one
    void Fill(int SupplierID = -1); // lists the entries, with that supplier's as the current one

    TArticle& FArticle;
    TSupplierAutoDeliveryMeasures FMeasures;
    TMemTable FTable{{{"SUPPLIER_ID", TFieldType::Integer},
                      {"MEASURE_NAME", TFieldType::String, 100},
                      {"SUPPLIER_NAME", TFieldType::String, 200}}};
};
