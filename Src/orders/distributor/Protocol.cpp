#include "Src/orders/distributor/Protocol.h"

const TComponentProtocol& DistributorProtocol()
{
    using enum TComponentKind;
    static const TComponentProperty Data{"Data", Bytes};
    static const std::vector<TComponentProperty> File = {
        {"IsSuccessful", Boolean}, {"ErrorMessage", Text}, {"FileName", Text}, {"FileSize", Integer}};
    static const std::vector<TComponentProperty> RouteTerms = {{"Routes", Lines},
                                                               {"DaysOfPayment", Integer},
                                                               {"DiscountMethod", Integer},
                                                               {"NZOKDaysOfPayment", Integer},
                                                               {"NZOKDiscountMethod", Integer}};
    static const std::vector<TComponentProperty> Verdict = {
        {"ContentType", Text}, {"ErrorCode", Integer}, {"ErrorMessage", Text}};

    static const TComponentProtocol Protocol({
        {"TOrderCustomer",
         "",
         {{"CompanyName", Text},
          {"CompanyAddress", Text},
          {"CompanyPhone", Text},
          {"CompanyMOL", Text},
          {"CompanyManagerEGN", Text},
          {"PharmacyNo", Text},
          {"CompanyLicence", Text},
          {"CompanyTaxNo", Text},
          {"CompanyBulstat", Text},
          {"Password", Text},
          {"CustomerCode", Integer}}},
        {"TDeliveryCollectionItem", "", {{"AutoDeliveryFileName", Text}, {"AutoDeliveryFile", Lines}}},

        {"TCommand", ""},
        {"TLoginCommand", "TCommand", {{"Customer", Object, "TOrderCustomer"}}},
        {"TLoginPacketCommand", "TLoginCommand", {}, {Data}},
        {"TReDirectOrderSettingsCommand", "TLoginPacketCommand"},
        {"TSubmitCommand", "TLoginCommand", {{"AutoOrderFileName", Text}, {"AutoOrderFile", Lines}}},
        {"TSubmitCommandEx", "TSubmitCommand"},
        {"TSubmitProformaCommand", "TSubmitCommand"},
        {"TSubmitProformaCommandEx", "TSubmitProformaCommand"},
        {"TSubmitRabatCommand", "TSubmitCommand"},
        {"TGetDeliveriesCommand", "TLoginCommand"},
        {"TGetRabatCommand", "TLoginCommand", {{"StartDate", Moment}, {"EndDate", Moment}}},
        {"TGetRabatCommandEx", "TGetRabatCommand"},
        {"TStatusCommand", "TLoginCommand", {{"OrderName", Text}, {"ReturnRefusals", Boolean}}},
        {"TRoutesCommand", "TLoginCommand"},
        {"TRoutesCommand2", "TLoginCommand"},
        {"TPriceListCommand", "TLoginCommand"},
        {"TProducerListCommand", "TLoginCommand"},
        {"TTargetActionListCommand", "TLoginCommand"},
        {"TActionSaleListCommand", "TLoginCommand"},
        {"TArticleTargetActionListCommand", "TLoginCommand"},
        {"TExpiryDateCommand", "TLoginCommand"},
        {"TAutoOrderReportCommand", "TLoginCommand", {{"StartDate", Moment}, {"EndDate", Moment}}},
        {"TAvailableCommand", "TLoginCommand", {{"Articles", Text}}},
        {"TTodayDeliveryCommand", "TLoginCommand"},

        {"TCommandResult", ""},
        {"TLoginResult", "TCommandResult", {{"CustomerAuthorized", Boolean}}},
        {"TLoginPacketResult", "TLoginResult", {}, {Data}},
        {"TReDirectOrderSettingsResult", "TLoginPacketResult"},
        {"TSubmitResult",
         "TLoginResult",
         {{"isOrderAccepted", Boolean}, {"RefuseFileName", Text}, {"RefuseFile", Lines}}},
        {"TSubmitResultEx", "TSubmitResult", Verdict},
        {"TSubmitProformaResult", "TSubmitResult"},
        {"TSubmitProformaResultEx", "TSubmitProformaResult", Verdict},
        {"TGetDeliveriesResult", "TLoginResult", {{"Deliveries", Items, "TDeliveryCollectionItem"}}},
        {"TGetRabatResult",
         "TLoginResult",
         {{"DueRabatValue", Amount}, {"DueRabatValuePharmacyGroup", Amount}}},
        {"TGetRabatResultEx", "TGetRabatResult", {{"isAllowed", Boolean}}},
        {"TStatusResult",
         "TLoginResult",
         {{"StatusCode", Integer},
          {"StatusDescription", Text},
          {"RefuseFileName", Text},
          {"RefuseFile", Lines}}},
        {"TRoutesResult", "TLoginResult", RouteTerms},
        {"TRoutesResult2", "TLoginResult", RouteTerms},
        {"TPriceListResult", "TLoginResult", File, {Data}},
        {"TProducerListResult", "TLoginResult", File, {Data}},
        {"TActionSaleListResult", "TLoginResult", File, {Data}},
        {"TExpiryDateResult", "TLoginResult", File, {Data}},
        {"TTargetActionListResult", "TLoginResult", File, {Data}},
        {"TArticleTargetActionListResult", "TLoginResult", {{"ArticleList", Lines}}},
        {"TAutoOrderReportResult", "TLoginResult", {{"TotalTurnOver", Amount}, {"ETotalTurnOver", Amount}}},
        {"TAvailableResult", "TLoginResult", {{"Articles", Text}}},
        {"TTodayDeliveryResponse", "TLoginResult", {{"ArticleIDs", Text}, {"Reserved", Text}}},
    });
    return Protocol;
}

QString DistributorReplyTo(const QString& Command)
{
    if (Command == "TTodayDeliveryCommand")
        return "TTodayDeliveryResponse";
    return QString(Command).replace("Command", "Result");
}
