#include "Src/nomenclatures/groups/CardDiscounts.h"

#include "Src/core/database/DatabaseRoutines.h"

QList<TCustomerCardGroupDiscount> LoadCardGroupDiscounts(int GroupID)
{
    const auto Rows =
        OpenQuery(R"(SELECT T.ID, COALESCE(NULLIF(T.DISPLAY_NAME, ''), T.BARCODE_PREFIX) NAME, D.DISCOUNT
                     FROM CUSTOMER_CARD_TYPE T
                     LEFT JOIN CUST_CARD_GROUP_DISCOUNT D ON D.CARD_TYPE_ID = T.ID AND D.GROUP_ID = :GROUP_ID
                     ORDER BY T.ID)",
                  {{"GROUP_ID", GroupID}});
    QList<TCustomerCardGroupDiscount> Discounts;
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next())
        Discounts.append(
            {Row["ID"].AsInteger(), Row["NAME"].AsString(), Currency(Row["DISCOUNT"].AsFloat())});
    return Discounts;
}

void SaveCardGroupDiscounts(const QMap<int, Currency>& ByCardType, int GroupID)
{
    for (const auto& [CardTypeID, Discount] : ByCardType.asKeyValueRange())
        ExecSQL(R"(MERGE INTO CUST_CARD_GROUP_DISCOUNT D
                   USING (SELECT ID FROM CUSTOMER_CARD_TYPE WHERE ID = :CARD) T
                   ON D.CARD_TYPE_ID = T.ID AND D.GROUP_ID = :GROUP_ID
                   WHEN MATCHED THEN UPDATE SET DISCOUNT = :DISCOUNT
                   WHEN NOT MATCHED THEN INSERT (ID, CARD_TYPE_ID, GROUP_ID, DISCOUNT)
                       VALUES (NEXT VALUE FOR CUST_CARD_GROUP_DISCOUNT_ID, T.ID, :GROUP_ID, :DISCOUNT))",
                {{"CARD", CardTypeID}, {"GROUP_ID", GroupID}, {"DISCOUNT", Discount}});
}
