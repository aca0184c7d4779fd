#include "Src/core/codes/Identifiers.h"

#include "Library/texts/Texts.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"

#include <QRegularExpression>

static bool IsTenDigits(const QString& Text)
{
    return Text.size() == 10 && IsDigitsOnly(Text);
}

bool IsValidIBAN(const QString& Text)
{
    static const QRegularExpression Form(QRegularExpression::anchoredPattern("BG[0-9]{2}[0-9A-Z]{18}"));
    return Form.match(Text).hasMatch();
}

bool IsValidPracticeNo(const QString& Text)
{
    return IsTenDigits(Text);
}

bool IsValidDoctorUIN(const QString& Text)
{
    return IsTenDigits(Text);
}

bool IsValidDispenserUIN(const QString& Text)
{
    return IsTenDigits(Text.startsWith("BG") ? Text.mid(2) : Text);
}

QString GetUserUIN(int UserID)
{
    return GetQueryValue("SELECT USER_UIN FROM APP_USER WHERE ID = :ID", {{"ID", UserID}}).toString();
}

QString GetPharmacistUIN(int UserID)
{
    const QString Latest = GetQueryValue(
                               R"(
        SELECT FIRST 1 PA.PHARMACIST_UIN
        FROM (SELECT FIRST 1000 ID FROM SALE WHERE USER_ID = :USER_ID ORDER BY USER_ID DESC, ID DESC) S
        INNER JOIN PRESCRIPTION_ADD PA ON PA.ID = S.ID
        WHERE PA.PHARMACIST_UIN IS NOT NULL
        ORDER BY S.ID DESC)",
                               {{"USER_ID", UserID}})
                               .toString();
    return Latest.isEmpty() ? GetUserUIN(UserID) : Latest;
}

QString GetEGNDatePrefix(QDate Born)
{
    const int Century = Born.year() < 1900 ? 20 : Born.year() >= 2000 ? 40 : 0;
    return Format("%.2d%.2d%.2d", {Born.year() % 100, Born.month() + Century, Born.day()});
}

QString GenerateUniquePatientEGN(int PatientID, QDate Born)
{
    for (int Counter = 0;; ++Counter) {
        const QString EGN = GetEGNDatePrefix(Born) + Format("%.4d", {Counter});
        if (!QueryHasRows("SELECT ID FROM PATIENT WHERE EGN = :EGN AND ID <> :ID",
                          {{"EGN", EGN}, {"ID", PatientID}}))
            return EGN;
    }
}

QDate GetBirthDateFromEGN(const QString& EGN)
{
    if (EGN.size() < 6 || !IsDigitsOnly(EGN.left(6)))
        return UnknownBirthDate;
    const int Month = EGN.mid(2, 2).toInt();
    const auto [Century, Added] = Month <= 12   ? std::pair(1900, 0)
                                  : Month <= 32 ? std::pair(1800, 20)
                                                : std::pair(2000, 40);
    const QDate Born(Century + EGN.left(2).toInt(), Month - Added, EGN.mid(4, 2).toInt());
    return Born.isValid() ? Born : UnknownBirthDate;
}
