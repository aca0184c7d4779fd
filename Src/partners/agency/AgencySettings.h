#pragma once

#include "Platform/xml/XMLDocument.h"

#include <QDateTime>

class QWidget;

// A setting of the drug agency's report, the same on every workstation. When the database lacks it, it is
// stored with its default. Passwords are kept like the program's other ones; one that was stored in the clear
// can be read, too.
struct TSespaSetting {
    const char* Name;
    const char* Caption = ""; // in the window of settings, which leaves out those without one
    QString (*Default)() = [] { return QString(""); };
    bool IsSecret = false;

    QString operator()() const;
    void Write(const QString& Value) const;
};

QString OwnLicenceNumber(); // the number of the pharmacy's licence, without what follows a slash

inline const TSespaSetting SespaActorRegNo{"ActorRegNo", "Регистрационен номер"};
inline const TSespaSetting SespaWSClientID{"WSClientID", "Клиентски ИН за уеб-услугите"};
inline const TSespaSetting SespaWSClientPassword{
    .Name = "WSClientPassword", .Caption = "Клиентска парола за уеб-услугите", .IsSecret = true};
inline const TSespaSetting SespaUsername{"SespaUsername", "Потребителско име"};
inline const TSespaSetting SespaPassword{
    .Name = "SespaPassword", .Caption = "Потребителска парола", .IsSecret = true};
inline const TSespaSetting SespaMaxBulkSize{"MaxTransactionsBulkSize", "Макс. брой транзакции в пакет",
                                            [] { return QString("100"); }};
inline const TSespaSetting SespaCompanyPostCode{"CompanyPostCode", "Пощенски код на обекта"};
inline const TSespaSetting SespaCompanyLicenseNumber{"CompanyLicenseNumber", "Лицензен номер на обекта",
                                                     OwnLicenceNumber};
inline const TSespaSetting SespaReportPeriod{"ReportPeriod", "", [] { return QString("7"); }};
inline const TSespaSetting SespaMaxAutoNomUpdateDays{"MaxAutoNomUpdateDays", "", [] { return QString("7"); }};

// Reads a whole number; a text that is no number counts as the default.
int ReadSespaNumber(const TSespaSetting& Setting);

// Moments as "15.02.2020 00:00:00" with dashes; no moment is stored as the day 0.
QDateTime GetSespaSettingDate(const QString& Name, const QDateTime& Default);
void SetSespaSettingDate(const QString& Name, const QDateTime& Value);

bool SespaCredentialsComplete();
void RequireSespaCredentials(); // raises what is missing

struct TSespaPeriod {
    QDate First, Last;
};
TSespaPeriod GetSespaDefaultReportPeriod(); // the last days, without today
TSespaPeriod GetSespaInitialReportPeriod();

// The window in which these settings are changed; it reads them from the agency's mail, too.
void ShowSespaSettings();
