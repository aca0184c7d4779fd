#include "Src/customers/discounts/CardTypes.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"

void SaveCardTypes(const QList<TCustomerCardType>& Types)
{
    ChangeDatabase({}, [&] {
        QStringList Gone = FillStringsFromQuery("SELECT ID FROM CUSTOMER_CARD_TYPE", "ID");
        for (const TCustomerCardType& Type : Types) {
            Gone.removeOne(QString::number(Type.ID));
            ExecSQL(R"(UPDATE OR INSERT INTO CUSTOMER_CARD_TYPE (ID, BARCODE_PREFIX, DISPLAY_NAME)
                       VALUES (:ID, :PREFIX, :NAME))",
                    {{"ID", Type.ID == -1 ? NextID("CUSTOMER_CARD_TYPE_ID") : Type.ID},
                     {"PREFIX", Type.BarcodePrefix.left(20)},
                     {"NAME", Type.DisplayName.left(100)}});
        }
        for (const QString& ID : Gone)
            ExecSQL("DELETE FROM CUSTOMER_CARD_TYPE WHERE ID = :ID", {{"ID", ID.toInt()}});
    });
}

int FindCardTypeByBarcode(const QString& Barcode)
{
    const auto Types = OpenQuery("SELECT ID, BARCODE_PREFIX FROM CUSTOMER_CARD_TYPE ORDER BY ID");
    for (TDataSet& Type = *Types; !Type.IsEof(); Type.Next())
        if (Barcode.startsWith(Type["BARCODE_PREFIX"].AsString()))
            return Type["ID"].AsInteger();
    return 0;
}

double GetCardTypeGroupDiscount(int CardTypeID, int ArticleGroupID)
{
    return GetQueryValue(
               "SELECT DISCOUNT FROM CUST_CARD_GROUP_DISCOUNT WHERE CARD_TYPE_ID = :CARD AND GROUP_ID = :GROUP_ID",
               {{"CARD", CardTypeID}, {"GROUP_ID", ArticleGroupID}})
        .toDouble();
}
