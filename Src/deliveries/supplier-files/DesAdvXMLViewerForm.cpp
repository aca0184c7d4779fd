#include "Src/deliveries/supplier-files/DesAdvXMLViewerForm.h"

#include "Library/exchange/XMLText.h"
#include "Platform/files/Files.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/forms/Guard.h"
#include "Platform/values/TypedText.h"
#include "Src/core/database/DatabaseRoutines.h"

#include <QFileInfo>
#include <QLabel>

namespace {

const QString AdviceCaption = "Преглед на DESADV xml-файл";

int AdvisedNumber(const QString& Element, const QString& Text)
{
    bool IsNumber = false;
    const int Number = Text.toInt(&IsNumber);
    if (!IsNumber)
        throw EConvertError(QString("%1 „%2“ не е цяло число.").arg(Element, Text));
    return Number;
}

// Finds the article by the first of these codes that the line has.
QVariant AdvisedArticleName(const QString& EAN, const QString& OwnCode, const QString& SupplierCode,
                            const QString& SellerGLN)
{
    if (!EAN.isEmpty())
        return GetQueryValue("SELECT CYR_NAME FROM ARTICLE WHERE BARCODE1 = :EAN OR BARCODE2 = :EAN",
                             {{"EAN", EAN.left(20)}});
    if (!OwnCode.isEmpty())
        return GetQueryValue("SELECT CYR_NAME FROM ARTICLE WHERE ID = :ID",
                             {{"ID", AdvisedNumber("BuyerItemCode", OwnCode)}});
    return GetQueryValue(R"(SELECT A.CYR_NAME
                            FROM SUPPLIER_ADD S
                            JOIN SUPPLIER_CODE C ON C.SUPPLIER_ID = S.ID
                            JOIN ARTICLE A ON A.ID = C.ARTICLE_ID
                            WHERE S.GLN = :GLN AND C.SUPPLIER_CODE = :CODE AND C.SUPPLIER_CODE <> '')",
                         {{"GLN", SellerGLN.left(35)}, {"CODE", SupplierCode.left(50)}});
}

} // namespace

TDesAdvXMLViewerForm::TDesAdvXMLViewerForm(QWidget* Owner)
    : TGridForm(AdviceCaption, Owner),
      FItems({{"LINE_NUMBER", TFieldType::Integer},
              {"SupplierItemCode", TFieldType::String},
              {"BuyerItemCode", TFieldType::String},
              {"EAN", TFieldType::String, 35},
              {"ARTICLE_NAME", TFieldType::String, 250},
              {"QUANTITY_DESPATCHED", TFieldType::Float},
              {"ORDERED_QUANTITY", TFieldType::Float},
              {"UNIT_OF_MEASURE", TFieldType::String, 3},
              {"ITEM_TYPE", TFieldType::String, 2},
              {"PACKAGE_TYPE", TFieldType::String, 2}})
{
    for (QLineEdit* Box : findChildren<QLineEdit*>(Qt::FindDirectChildrenOnly))
        Box->setReadOnly(true);
    Lay({
        {Beside({{{Group("Уведомление за доставка", {{"Номер :", edDesAdvNumber},
                                                     {"Дата :", edDesAdvDate},
                                                     {"Дата на доставка :", edEstimatedDeliveryDate},
                                                     {"Номер на поръчка :", edBuyerOrderNumber}})}},
                 {{Group("GLN на страните участници", {{"Купувач :", edBuyerILN},
                                                       {"Продавач :", edSellerILN},
                                                       {"Точка на доставка :", edDeliveryPointILN},
                                                       {"Краен получател :", edUltimateConsigneeILN}})}}})},
        {dgrOrderItems},
        {acBrowseXMLFile, acClear, acClose},
    });
    FItems.Open();
    dgrOrderItems->SetDataSet(&FItems);
    ServeGrid(dgrOrderItems);
    FitToColumns();
}

void TDesAdvXMLViewerForm::ShowRowOf(QLineEdit* Box, bool Shown)
{
    Box->setVisible(Shown);
    if (QLabel* Label = LabelOf(*Box))
        Label->setVisible(Shown);
}

void TDesAdvXMLViewerForm::acClearExecute()
{
    setWindowTitle(AdviceCaption);
    for (QLineEdit* Box : {edDesAdvNumber, edDesAdvDate, edEstimatedDeliveryDate, edBuyerOrderNumber,
                           edBuyerILN, edSellerILN, edDeliveryPointILN, edUltimateConsigneeILN}) {
        Box->clear();
        ShowRowOf(Box, true);
    }
    FItems.Clear();
}

bool TDesAdvXMLViewerForm::ChooseDespatchAdviceFile()
{
    const QString Path = AskOpenFile(AdviceCaption, {}, {"XML files (*.xml)"});
    if (Path.isEmpty())
        return false;
    acClearExecute();
    const QString Text = QString::fromUtf8(ReadFile(Path));
    if (!Text.contains("<Document-DespatchAdvice", Qt::CaseInsensitive))
        throw EError("Невалиден тип на XML-файл!");
    setWindowTitle(AdviceCaption + ": " + QFileInfo(Path).fileName());
    Guarded([&] { LoadDespatchAdvice(Text); }); // what was read before a fault stays
    for (QLineEdit* Box : {edBuyerOrderNumber, edUltimateConsigneeILN})
        ShowRowOf(Box, !Box->text().isEmpty());
    FItems.First();
    dgrOrderItems->setFocus();
    return true;
}

void TDesAdvXMLViewerForm::LoadDespatchAdvice(const QString& Text)
{
    const QString Header = GetXMLTagText(Text, "DespatchAdvice-Header");
    const QString Parties = GetXMLTagText(Text, "DespatchAdvice-Parties");
    for (const auto& [Box, Element] : {std::pair(edDesAdvNumber, "DespatchAdviceNumber"),
                                       {edDesAdvDate, "DespatchAdviceDate"},
                                       {edEstimatedDeliveryDate, "EstimatedDeliveryDate"},
                                       {edBuyerOrderNumber, "BuyerOrderNumber"}})
        Box->setText(GetXMLTagText(Header, Element).trimmed());
    for (const auto& [Box, Party] : {std::pair(edBuyerILN, "Buyer"),
                                     {edSellerILN, "Seller"},
                                     {edDeliveryPointILN, "DeliveryPoint"},
                                     {edUltimateConsigneeILN, "UltimateConsignee"}})
        Box->setText(GetXMLTagText(GetXMLTagText(Parties, Party), "ILN").trimmed());
    for (const QString& Line : GetXMLTagTextList(Text, "Packing-Sequence", "Line")) {
        AddLine(GetXMLTagText(Line, "Line-Item"));
        if (const QString Order = GetXMLTagText(Line, "Line-Order").trimmed(); !Order.isEmpty())
            edBuyerOrderNumber->setText(GetXMLTagText(Order, "BuyerOrderNumber").trimmed());
    }
}

void TDesAdvXMLViewerForm::AddLine(const QString& Item)
{
    const auto Text = [&](const char* Element) { return GetXMLTagText(Item, Element).trimmed(); };
    const auto Quantity = [&](const char* Element) {
        return Text(Element).isEmpty() ? QVariant() : TextToFloat(Text(Element));
    };
    FItems.AppendRow({AdvisedNumber("LineNumber", Text("LineNumber")), Text("SupplierItemCode"),
                      Text("BuyerItemCode"), Text("EAN"),
                      AdvisedArticleName(Text("EAN"), Text("BuyerItemCode"), Text("SupplierItemCode"),
                                         edSellerILN->text()),
                      Quantity("QuantityDespatched"), Quantity("OrderedQuantity"), Text("UnitOfMeasure"),
                      Text("ItemType"), Text("PackageType")});
}
