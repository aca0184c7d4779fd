#pragma once

#include "Src/core/named-settings/EnvironmentVariables.h"

#include <QDateTime>

// The named settings that more than one subsystem reads.

// Prefix of the barcodes that the program prints for delivery lines.
inline const TEnvVar<QString> GetDeliveryItemBarcodeMark{"Tvn2DelItemBarcodeMark", "$"};

inline const TEnvVar<bool> IsNZOKInvoiceNoFormatted{"NZOKInvoiceNoFormated", false};
inline const TEnvVar<bool> IsNZOKDiskIncl1LevSumToPatSumOn{"NZOKDiskIncl1LevSumToPatSumOpt", false};
inline const TEnvVar<bool> IsNZOKUseMeasureNameInExportOn{"NZOKUseMeasureNameInExportOpt", true};
inline const TEnvVar<bool> IsNZOKReportForPreviousPeriodAllowed{"IsAllowedToDoNZOKReportForPreviousPeriod",
                                                                true};

// From this day on the fund's documents need no code of the wholesaler.
inline const TEnvVar<QDate> GetNZOKWholesalerCodeNotRequiredStartDate{
    "NZOKWholeSalerCodeNotRequiredStartDate", QDate(2010, 5, 1)};

// Days that the checks of a fund sale look back. What is no number counts as 0.
inline const TEnvVar<QString> NZOKChecksPeriod{"NZOKChecksPeriod", "30"};
inline int GetNZOKChecksPeriod()
{
    return NZOKChecksPeriod().trimmed().toInt();
}

// 0 or 1; everything but "0" means 1.
inline const TEnvVar<QString> NZOKFinReportType{"NZOKFinOt4etType", "1"};
inline int GetNZOKFinReportType()
{
    return NZOKFinReportType() == "0" ? 0 : 1;
}

inline const TEnvVar<bool> UseMinistryPricing{"UseMinistryPricing", false};
inline const TEnvVar<bool> IsEditArticleWithInvalidNZOKCodeAllowed{"AllowToEditArticleWithInvalidNZOKCode",
                                                                   false};

// Locks the fields of an article that the fund's updates maintain.
inline const TEnvVar<bool> GetDisableArticleNZOKActualizationAwareControls{
    "DisableArticleNZOKActualizationAwareControls", true};
inline void SetDisableArticleNZOKActualizationAwareControls(bool Disable)
{
    GetDisableArticleNZOKActualizationAwareControls.Write(Disable);
}

inline const TEnvVar<bool> IsGenFullInvInfoProtocolOn{"GenFullInvInfoProtocol", false};
inline const TEnvVar<bool> IsMakeInventoryAutoBackupOn{"MakeInventoryAutoBackup", true};
inline const TEnvVar<bool> IsFutureSalesWarningOn{"ShowFutureSalesWarningVarName", true};

// A free invoice number below the highest one may be used.
inline const TEnvVar<bool> IsUseBlankInvNoLowerThanMaxOn{"Tvn2UseBlankInvNoLowerThanMax", false};

// Where files of the chain lie; callers add the rest of the path.
inline const TEnvVar<QString> GetChainHttpFolderURL{"OrvelHttpMFolderPath",
                                                    "https://update.quarnel.example/m"};
inline const TEnvVar<QString> GetWhatsNewBaseURL{"WebWhatsNewBaseURL",
                                                 "http://www.quarnel.example:8088/WNTvnTool/"};

// When somebody last saved the whole database; the daily backups are noted elsewhere.
inline const TEnvVar<QDateTime> LastDatabaseArchiveDate{"LastDatabaseArchiveDate"};

// The day when the stock figures kept with articles were last put right.
inline const TEnvVar<QDate> LastArtDenormAutoRecalcDate{"LastArtDenormAutoRecalcDate"};
