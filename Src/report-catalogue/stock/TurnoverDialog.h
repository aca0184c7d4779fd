#pragma once

#include "Src/report-catalogue/common/StockChoices.h"
#include "Src/report-catalogue/parameters/RptCommonParamDialog.h"
#include "Src/report-catalogue/stock/TurnoverRows.h"

// What the turnover sheets ask for. Each adds inputs of its own.
struct TTurnoverDialog : TDVRptGroupDialog {
    enum { Either, Yes, No };
    PARAMETER(int, SaleIsTaxed, "Дан./Опр. продажба", Either,
              {{"Всички", Either},
               {"Само данъчни продажби (при регистр. по ДДС аптека)", Yes},
               {"Само опростени продажби (при нерегистр. по ДДС аптека)", No}});
    PARAMETER(int, SaleIsTicketPrinted, "Фискални бонове", Either,
              {{"Всички", Either},
               {"Само продажбите с фискален бон", Yes},
               {"Само продажбите без фискален бон", No}});
    PARAMETER(int, DeliveryIsTaxed, "Дан./Опр. доставка", Either,
              {{"Всички", Either},
               {"Само данъчни доставки (от регистр. по ДДС доставчици)", Yes},
               {"Само опростени доставки (от нерег. по ДДС доставчици)", No}});

    TTurnoverDialog()
    {
        SortFields = {{"ARTICLE_CYR_NAME", "По наименование на стоката"},
                      {"ARTICLE_ID", "По номер на стоката"},
                      {"ZAKUPENO_KOLICHESTWO DESC", "По доставено количество"},
                      {"PRODADENO_KOLICHESTWO DESC", "По продадено количество"},
                      {"KOL_NACHALNO_SALDO DESC", "По количество в нач. салдо"},
                      {"SUMA_NA_POKUPKITE_BEZ_DDS DESC", "По сума на доставеното"},
                      {"SUMA_OT_PRODAVBITE_BEZ_DDS DESC", "По сума на продаденото"},
                      {"SUMA_NACHALNO_SALDO_BEZ_DDS DESC", "По сума на нач. салдо"}};
    }

    void OnlyFundStore()
    {
        std::erase_if(InputParams, [](auto& Input) { return Input.InputType == riSaleOrDeliveryType; });
        SaleOrDeliveryType = NZOKOnly;
    }

    TTurnoverChoice Choice() const
    {
        const auto Answer = [](int Key) { return Key == Either ? std::nullopt : std::optional(Key == Yes); };
        TTurnoverChoice Chosen;
        Chosen.StartDate = StartDate;
        Chosen.EndDate = EndDate;
        Chosen.Lots.OfArticles = Only("ARTICLE_GROUP_ID", GroupIDs);
        Chosen.Lots.OfDeliveries =
            OnlyStore("DELIVERY_TYPE_ID", SaleOrDeliveryType) + Only("SUPPLIER_ID", SupplierID);
        Chosen.DeliveryIsTaxed = Answer(DeliveryIsTaxed);
        Chosen.SaleIsTaxed = Answer(SaleIsTaxed);
        Chosen.SaleHasReceipt = Answer(SaleIsTicketPrinted);
        Chosen.ReceiptsSpareOtherMoves = ReceiptsSpareOtherMoves;
        Chosen.OrderBy = SortExpression;
        return Chosen;
    }

    bool ReceiptsSpareOtherMoves = false; // movements other than sales pass the choice of receipts
};
