#include "Src/nomenclatures/article-windows/SupplierAutoDelMeasureForm.h"

#include "Library/dialogs/DVDialog.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/lookups/MasterData.h"

namespace {

TKeyItems Suppliers()
{
    return FillKeyedListsFromQuery("SELECT ID, NAME FROM SUPPLIER WHERE ID > 0 ORDER BY NAME", "ID", "NAME");
}

TKeyItems MeasureNames(const TArticle& Article)
{
    TKeyItems Names;
    for (const TArticleMeasure& Measure : Article.Measures())
        Names.push_back({Measure.Name, Measure.MeasureNameID});
    return Names;
}

class TSupplierAutoDelMeasureDetailForm : public TDVDialog {
    const TArticle& FArticle; // declared before the parameters, which need it
    const TSupplierAutoDeliveryMeasures& FOthers;

public:
    TSupplierAutoDelMeasureDetailForm(const TArticle& Article, const TSupplierAutoDeliveryMeasures& Others)
        : TDVDialog("Мярка за авт.завеждане за доставчик"), FArticle(Article), FOthers(Others)
    {}

    PARAMETER(int, cbxSupplier, "Доставчик:", -1, Suppliers());
    PARAMETER(int, cbxAutoDeliveryMeasure,
              "Мярка:", FArticle.GetMeasureNameID(FArticle.AUTO_DELIVERY_MEASURE_ID()),
              MeasureNames(FArticle));

protected:
    void CheckForm() override
    {
        if (cbxSupplier.Entered() < 1)
            throw EError("Не е избран доставчик!");
        if (FOthers.contains(cbxSupplier.Entered()))
            throw EError("В списъка вече присъства мярка към избрания доставчик!");
        if (cbxAutoDeliveryMeasure.Entered() < 1)
            throw EError("Не е избрана мярка!");
    }
};

} // namespace

TSupplierAutoDelMeasureForm::TSupplierAutoDelMeasureForm(TArticle& Article, QWidget* Owner)
    : TGridForm("Мерки за автоматично завеждане за доставчик", Owner),
      FArticle(Article),
      FMeasures(Article.SupplierAutoDeliveryMeasures())
{
    FTable.Open();
    Fill();
    dgrSupplierAutoDelMeasures->SetDataSet(&FTable);
    connect(dgrSupplierAutoDelMeasures, &TGrid::DoubleClicked, this, [this] { acEdit->Execute(); });
    for (TAction* Action : {acEdit, acDelete})
        Action->OnUpdate = [=, this] { Action->setEnabled(!FTable.IsEmpty()); };
    Lay({{Toolbar({acAdd, acEdit, acDelete})}, {dgrSupplierAutoDelMeasures}, {acOK, acCancel}});
    ServeGrid(dgrSupplierAutoDelMeasures);
    FitToColumns();
    dgrSupplierAutoDelMeasures->setFocus();
}

void TSupplierAutoDelMeasureForm::Fill(int SupplierID)
{
    FTable.Clear();
    for (auto Own = FMeasures.cbegin(); Own != FMeasures.cend(); ++Own) {
        const QVariant Measure =
            GetQueryValue("SELECT NAME FROM MEASURE_NAME WHERE ID = :ID", {{"ID", Own.value()}});
        FTable.AppendRow({Own.key(), Measure, GetSupplierName(Own.key())});
    }
    FTable.SortBy("SUPPLIER_NAME");
    FTable.First();
    FTable.Locate("SUPPLIER_ID", SupplierID);
}

void TSupplierAutoDelMeasureForm::EditEntry(int SupplierID)
{
    TSupplierAutoDeliveryMeasures Others = FMeasures;
    Others.remove(SupplierID);
    TSupplierAutoDelMeasureDetailForm Dialog(FArticle, Others);
    if (SupplierID > 0) {
        Dialog.cbxSupplier = SupplierID;
        Dialog.cbxAutoDeliveryMeasure = FMeasures[SupplierID];
    }
    if (!Dialog.Execute())
        return;
    Others.insert(Dialog.cbxSupplier, Dialog.cbxAutoDeliveryMeasure);
    FMeasures = Others;
    Fill(Dialog.cbxSupplier);
}

void TSupplierAutoDelMeasureForm::acDeleteExecute()
{
    FMeasures.remove(FTable["SUPPLIER_ID"].AsInteger());
    Fill();
}

void TSupplierAutoDelMeasureForm::acOKExecute()
{
    FArticle.SetSupplierAutoDeliveryMeasures(FMeasures);
    CloseWith(mrOk);
}
