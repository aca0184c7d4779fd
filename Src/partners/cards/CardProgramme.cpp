#include "Src/partners/cards/CardProgramme.h"

#include "Src/partners/cards/ProgrammeDetails.h"
#include "Src/settings/AppGeneralOptions.h"

bool HasContract(TCardProgramme Programme)
{
    return (Programme == cpPfizer && GeneralOptions->HasPfizerContractNew()) ||
           (Programme == cpMerz && GeneralOptions->HasMerzContractNew());
}

const TProgrammeDetails& DetailsOf(TCardProgramme Programme)
{
    static const TProgrammeDetails Pfizer{.Name = "Pfizer",
                                          .LimitName = "Pfizer",
                                          .ListName = "Стоки (Pfizer)",
                                          .Colour = {40, 157, 233},
                                          .Table = "PFIZER_ARTS_NEW",
                                          .VersionKey = "PfizerCurrentVersionNew",
                                          .LastUpdateKey = "PfizerLastNomUpdateDate",
                                          .Turn = lkPfizerList,
                                          .ReplacesList = true,
                                          .TakesStock = true,
                                          .CardPath = "card",
                                          .ListPath = "version",
                                          .ProductPath = "product",
                                          .OrderPath = "order",
                                          .StatusTag = "code",
                                          .ReasonTag = "error",
                                          .ListTag = "data",
                                          .FundCodeTag = "other_id",
                                          .OrderTag = "order",
                                          .SupplierTag = "distributed_by",
                                          .TakesForms = true};
    static const TProgrammeDetails Merz{.Name = "Merz",
                                        .LimitName = "Merz Red Card",
                                        .ListName = "Стоки (Merz - Red Card)",
                                        .Colour = {255, 170, 170},
                                        .Table = "MERZ_ARTS_NEW",
                                        .VersionKey = "MerzCurrentVersionNew",
                                        .LastUpdateKey = "MerzLastNomUpdateDate",
                                        .Turn = lkMerzList,
                                        .ReplacesList = false,
                                        .TakesStock = false,
                                        .CardPath = "checkCard",
                                        .ListPath = "getProducts",
                                        .ProductPath = "checkProduct",
                                        .OrderPath = "registerSale",
                                        .StatusTag = "error_code",
                                        .ReasonTag = "message",
                                        .ListTag = "products",
                                        .FundCodeTag = "nzok_code",
                                        .OrderTag = "sale",
                                        .SupplierTag = "supplier_eik",
                                        .TakesForms = false};
    Check(Programme != cpNone, "There is no such card programme");
    return Programme == cpPfizer ? Pfizer : Merz;
}
