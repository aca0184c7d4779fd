#include "Src/deliveries/price-lists/SupplierPriceListFormatEditDlg.h"

#include "Library/messages/WaitForm.h"

TSupplierPriceListFormatEditDlg::TSupplierPriceListFormatEditDlg(int SupplierID, const QString& FileName,
                                                                 QWidget* Owner)
    : TTVNForm("Редактиране формат на ценова листа", Owner), FFileName(FileName), FFormat(SupplierID)
{
    Edit(FFormat);
    QWidget* Csv = Group("Настройка на CSV файла",
                         {{"Разделителен символ (t за таб)", edCSVDelimiter, cbRemoveQuotingSymbols}});
    Lay({
        {dgrExcelList},
        {Group("Настройка на колони", {{Beside({{{"Име на Артикул", cbArticleName},
                                                 {"Код на артикул", cbCode},
                                                 {"Производител", cbProducer},
                                                 {"Цена без отстъпка", cbPrice},
                                                 {"Отстъпка", cbDiscount},
                                                 {"Цена с отстъпка", cbPriceWithDiscount}},
                                                {{"Код НЗОК", cbNzokCode},
                                                 {"Цена НЗОК", cbNzokPrice},
                                                 {"Отстъпка НЗОК", cbNzokDiscount},
                                                 {"Цена НЗОК с отстъпка", cbNzokPriceWithDiscount},
                                                 {cbUseNZOKPriceLine},
                                                 {"Флаг за НЗОК цени", cbNZOKPriceFlag},
                                                 {"Ст-ст при НЗОК цени", edNZOKPriceFlagValue}}})}})},
        {Csv},
        {acSave, acClose},
    });
    Csv->setVisible(IsCsvFile(FileName));
    resize(fontMetrics().height() * QSize(68, 44));
    cbUseNZOKPriceLine->setToolTip(
        "Използва се ако цените по НЗОК за даден артикул са въведени като отделен ред");
    cbNZOKPriceFlag->setToolTip(
        "Колоната, указваща дали даденият ред е цена по НЗОК или по свободна продажба");
    edNZOKPriceFlagValue->setToolTip("Стойността на флага за НЗОК цена, когато редът е за цени по НЗОК");
    edNZOKPriceFlagValue->setMaxLength(100);
    for (QWidget* Part : QList<QWidget*>{cbNZOKPriceFlag, edNZOKPriceFlagValue}) {
        Part->setEnabled(FFormat.USE_NZOK_PRICE_LINE());
        connect(cbUseNZOKPriceLine, &QCheckBox::toggled, Part, &QWidget::setEnabled);
    }
    for (const auto& [Combo, Property] : ColumnCombos()) {
        Combo->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
        Combo->setMinimumContentsLength(20);
    }
    edCSVDelimiter->setMaxLength(1);
    edCSVDelimiter->setFixedWidth(fontMetrics().height() * 2);
    edCSVDelimiter->SetValue(FFormat.CSV_DELIMITER());
    edCSVDelimiter->OnValueChanged = [this](const QVariant&, const QVariant& Typed) {
        FFormat.SetCSV_DELIMITER(Typed.toString().isEmpty() ? ";" : Typed.toString());
        ShowFile();
    };
    cbRemoveQuotingSymbols->OnToggled = [this](bool) { ShowFile(); };
    dgrExcelList->setToolTip("Първият ред на файла трябва да е със заглавията на колоните.");
    ShowFile();
    cbArticleName->setFocus();
}

std::vector<std::pair<TDVCombo*, const char*>> TSupplierPriceListFormatEditDlg::ColumnCombos() const
{
    return {{cbArticleName, "NAME"},
            {cbCode, "CODE"},
            {cbProducer, "PRODUCER"},
            {cbPrice, "PRICE"},
            {cbDiscount, "DISCOUNT"},
            {cbPriceWithDiscount, "PRICE_WITH_DISCOUNT"},
            {cbNzokCode, "NZOK_CODE"},
            {cbNzokPrice, "NZOK_PRICE"},
            {cbNzokDiscount, "NZOK_DISCOUNT"},
            {cbNzokPriceWithDiscount, "NZOK_PRICE_WITH_DISCOUNT"},
            {cbNZOKPriceFlag, "NZOK_PRICE_LINE"}};
}

void TSupplierPriceListFormatEditDlg::ShowFile()
{
    TDVExecWaitForm Wait("Зареждане на файл... ");
    Wait.Show();
    const TSheetRows Rows = FFormat.ReadRows(FFileName);
    const QStringList& Titles = Rows[0];

    dgrExcelList->SetDataSet(nullptr);
    for (const TGridColumn& Column : TGridColumns(dgrExcelList->Columns()))
        dgrExcelList->RemoveColumn(Column.Field);
    TFieldDefs Fields;
    for (const QString& Title : Titles) {
        qsizetype Width = Title.size();
        for (const QStringList& Row : Rows.mid(1, 100))
            Width = qMax(Width, Row.value(Fields.size()).size());
        Fields.push_back({"C" + QString::number(Fields.size())});
        dgrExcelList->AddColumn({Fields.back().Name, Title, qBound(10, int(Width) + 2, 36), Sorted(false)});
    }
    dgrExcelList->Change("C0", Count("0 стоки|1 стока"));
    FRows = std::make_unique<TMemTable>(Fields);
    FRows->Open();
    for (const QStringList& Row : Rows.mid(1))
        if (!Row.isEmpty())
            FRows->AppendRow(QVariantList(Row.begin(), Row.end()));
    FRows->First();
    dgrExcelList->SetDataSet(FRows.get());

    for (const auto& [Combo, Property] : ColumnCombos()) {
        const QString Chosen =
            Combo->currentIndex() > 0 ? Combo->currentText() : FFormat.property(Property).toString();
        Combo->clear();
        Combo->addItems(QStringList{""} + Titles);
        Combo->setCurrentIndex(qMax(0, Combo->findText(Chosen, Qt::MatchFixedString)));
    }
}

void TSupplierPriceListFormatEditDlg::acSaveExecute()
{
    for (const auto& [Combo, Property] : ColumnCombos())
        FFormat.setProperty(Property, Combo->currentText());
    if (FFormat.RequiredColumns().contains(""))
        throw EError(
            "Трябва да изберете стойност поне за Име на артикул, Код на артикул, Цена с/без отстъпка и Отстъпка!");
    if (FFormat.USE_NZOK_PRICE_LINE() && FFormat.NZOK_PRICE_LINE().isEmpty())
        throw EError("Трябва да изберете стойност за Флаг за НЗОК цени");
    FFormat.Save();
    CloseWith(mrOk);
}
