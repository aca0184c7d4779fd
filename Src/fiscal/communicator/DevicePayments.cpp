#include "Src/fiscal/communicator/DevicePayments.h"

#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/devices/PaymentCodes.h"

#include <array>

namespace {

constexpr int FundIndex = 4;

// Answers for each of our payments its place among the family's codes.
std::array<quint8, FDPaymentIndexCount> PlacesOfPayments(TFiscalDeviceType Family)
{
    switch (Family) {
    case dtDatecs:
        return {0, 1, 2, 3, 2, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18};
    case dtEltrade:
        return {0, 7, 1, 7, 9, 2, 3, 4, 5, 6, 8, 10, 2, 3, 4, 5, 6, 8, 10, 9};
    case dtDaisy:
        return {0, 2, 1, 2, 1, 3, 4, 5, 6, 6, 6, 6, 6, 6, 6, 6, 6, 6, 6, 6};
    case dtTremol:
        return {0, 9, 1, 7, 1, 2, 3, 4, 5, 6, 8, 10, 11, 2, 3, 4, 5, 6, 8, 10};
    case dtDatecsX:
        return {0, 1, 5, 2, 5, 3, 4, 5, 3, 4, 5, 3, 4, 5, 3, 4, 5, 3, 4, 5};
    }
    return {};
}

quint8 MapPaymentIndex(int Index, TFiscalDeviceType Family)
{
    return Index >= 0 && Index < FDPaymentIndexCount ? PlacesOfPayments(Family)[Index] : 0;
}

const TPaymentCode& PaymentOfIndex(int Index, TFiscalDeviceType Family, bool HasKeyPad)
{
    return PaymentCodes(Family, HasKeyPad)[MapPaymentIndex(Index, Family)];
}

} // namespace

int MapFDPaymentIndex(int Index)
{
    return MapPaymentIndex(Index, FDComSettings().DeviceType);
}

QString GetFDPaymentName(int Index, TFiscalDeviceType Family, bool HasKeyPad)
{
    return PaymentOfIndex(Index, Family, HasKeyPad).Name +
           QString(Index == FundIndex ? " (плащане НЗОК)" : "");
}

QList<int> GetFDPaymentIndexList(TFiscalDeviceType Family, bool HasKeyPad)
{
    QList<int> Indexes;
    for (int Index = 0; Index < FDPaymentIndexCount; ++Index) {
        const auto IsSame = [&](int Other) {
            return qstrcmp(PaymentOfIndex(Other, Family, HasKeyPad).Code,
                           PaymentOfIndex(Index, Family, HasKeyPad).Code) == 0;
        };
        if (Index == FundIndex)
            Indexes.removeIf(IsSame);
        if (std::ranges::none_of(Indexes, IsSame))
            Indexes += Index;
    }
    return Indexes;
}

int SalePaymentTypeToFDPayment(TPaymentType PaymentType)
{
    if (PaymentType == ptBank)
        return 2;
    if (PaymentType == ptVoucher && AppOptions->N18FDVaucherTicketPaymentType() > 0)
        return AppOptions->N18FDVaucherTicketPaymentType();
    return PaymentType >= ptCard && PaymentType <= ptVoucher && PaymentType != ptDeferred ? 3 : 0;
}
