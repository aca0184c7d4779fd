#include "Src/deliveries/receipt/OrderComparison.h"

#include "Library/dialogs/MemoDialog.h"
#include "Platform/values/Errors.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/lookups/SupplierLookups.h"

#include <QGuiApplication>

static bool AskOrderByNumber(int& OrderID)
{
    QString Text = QString::number(GetMaxValue("DOCUMENT_NO", "DELIVERY_ORDER"));
    if (!InputQueryDlg("Номер на заявка", "Въведете номер :", Text))
        return false;
    bool IsNumber = false;
    const int No = Text.toInt(&IsNumber);
    if (!IsNumber)
        throw EError("Въведете коректен номер на заявка за доставка!");
    OrderID = GetQueryValue("SELECT ID FROM DELIVERY_ORDER WHERE DOCUMENT_NO = :NO", {{"NO", No}}).toInt();
    if (OrderID == 0)
        throw EError("Не е открита заявка за доставка с избрания номер!");
    return true;
}

void CompareWithOrder(int DeliveryID, int SupplierID)
{
    int OrderID = -1;
    const bool ByNumber = QGuiApplication::keyboardModifiers() & Qt::ControlModifier;
    if (!(ByNumber ? AskOrderByNumber(OrderID) : SelectSupplierOrder(SupplierID, OrderID)))
        return;
    QStringList Differences;
    const auto Rows = OpenQuery("SELECT * FROM SP_COMPARE_ORDER_DELIVERY (:ORDER_ID, :DELIVERY_ID)",
                                {{"ORDER_ID", OrderID}, {"DELIVERY_ID", DeliveryID}});
    for (TQuery& Row = *Rows; !Row.IsEof(); Row.Next())
        Differences +=
            Format("Код: %d, Име: %s, Поръчано: %s, Дост.: %s - %s",
                   {Row["ARTICLE_ID"].Value(), Row["ARTICLE_NAME"].Value(),
                    FormatFloat("0.##", Row["PACK_QUANTITY_ORDERED"].AsCurrency()),
                    FormatFloat("0.##", Row["PACK_QUANTITY_DELIVERED"].AsCurrency()), Row["REMARK"].Value()});
    if (Differences.isEmpty()) {
        ShowInfo("Не са открити разлики между позициите от двата документа!");
        return;
    }
    ShowLines("Разлики между доставка и заявка", Differences, 1);
}
