#include "Src/deliveries/supplier-files/AutomaticDeliveryResultsDlg.h"

#include "Platform/files/Files.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/grid/GridCell.h"
#include "Platform/values/CodePages.h"
#include "Src/core/Messages.h"
#include "Src/deliveries/editor/LineColours.h"

TAutomaticDeliveryResultsDlgForm::TAutomaticDeliveryResultsDlgForm(const std::vector<TInfoItem>& Infos,
                                                                   QWidget* Owner)
    : TGridForm("Забележки при завеждането", Owner),
      FResults({{"ARTICLE_ID", TFieldType::Integer},
                {"ARTICLE_NAME", TFieldType::String},
                {"QUANTITY", TFieldType::Float},
                {"SUPPLIER_UNIT_PRICE", TFieldType::Currency},
                {"BUY_PRICE", TFieldType::Currency},
                {"SALE_PRICE", TFieldType::Currency},
                {"PARCEL_NO", TFieldType::String},
                {"EXPIRY_DATE", TFieldType::Date},
                {"INFO_TYPE_ID", TFieldType::Integer},
                {"INFO_TYPE", TFieldType::String}})
{
    Lay({{dgrResults}, {lblReason}, {acSave, acClose}});
    acSave->setToolTip("Запазване на информацията за грешките и новодобавените стоки в текстов файл");
    FResults.Open();
    for (const TInfoItem& Info : Infos) {
        const TDeliveryItem& Line = Info.Line;
        FResults.AppendRow({Line.ARTICLE_ID, Line.ARTICLE_NAME, double(Line.QUANTITY) / Line.Factor(),
                            Line.SUPPLIER_UNIT_PRICE, Line.BUY_PRICE, Line.SALE_PRICE, Line.PARCEL_NO,
                            Line.EXPIRY_DATE, int(Info.InfoType),
                            Info.Reason.isEmpty() ? Info.Text() : Info.Text() + ". " + Info.Reason});
    }
    FResults.First();
    dgrResults->SetDataSet(&FResults);
    dgrResults->OnCell = [](TGridCell& Cell) {
        if (const int Type = Cell["INFO_TYPE_ID"].toInt();
            Type != itAboveRegulatedPrice && Type != itAboveNZOKPrice)
            Cell.Background = AlarmingCell;
    };
    dgrResults->setContextMenuPolicy(Qt::ActionsContextMenu);
    dgrResults->addAction(acSave);
    ServeGrid(dgrResults);

    lblReason->setWordWrap(true);
    lblReason->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Maximum);
    const auto ShowReason = [this] {
        lblReason->setText(FResults.IsEmpty() ? "" : FResults["INFO_TYPE"].AsString());
    };
    connect(&FResults, &TDataSet::Scrolled, this, ShowReason);
    ShowReason();
    FitToColumns();
}

void TAutomaticDeliveryResultsDlgForm::acSaveExecute()
{
    const QString Path = AskSaveFile("Изберете име на файла", {}, {"Text File (*.txt)", "All Files (*)"});
    if (Path.isEmpty())
        return;
    QString Text;
    const TDataSet& Shown = FResults;
    for (int Row = -1; Row < Shown.KnownRows(); ++Row) {
        for (const TGridColumn& Column : dgrResults->Columns())
            if (Column.Field != "ARTICLE_ID")
                Text += (Row < 0 ? Column.Title : FormatValue(Column.Mask, Shown.Value(Row, Column.Field))) +
                        '\t';
        Text += "\r\n";
    }
    try {
        WriteFile(Path, [&](QIODevice& File) { WriteAll(File, ToWin1251(Text)); });
    } catch (const EError& Failure) {
        throw EError("Файлът не може да бъде създаден!\r\n" + Failure.Message());
    }
}

void ShowImportResults(const std::vector<TInfoItem>& Infos)
{
    if (Infos.empty())
        ShowInfo("Автоматичното завеждане приключи без грешки!");
    else
        TAutomaticDeliveryResultsDlgForm(Infos).ShowModal();
}
