#pragma once

#include "Platform/db/Database.h"
#include "Platform/db/Query.h"
#include "Platform/db/Routines.h"
#include "Platform/values/Errors.h"
#include "Src/reports/DVReport.h"

// The report prints a document, and the caller gave none.
class ENoDocument : public EError {
public:
    ENoDocument() : EError("Тази справка се отпечатва от прозореца на своя документ.") {}
};

// The parameters of a report. Create asks the user for them and keeps them in fields of the descendant;
// whoever gives up there ends the run in silence. Where the dialog comes again behind the preview, Create
// runs again on the same object:
//
//     class TShelfLifeTempData : public TDVReportTempData {
//     public:
//         QDate ToDate;
//         void Create() override
//         {
//             TShelfLifeDialog Dialog;
//             Ask(Dialog);
//             ToDate = Dialog.ToDate;
//         }
//     };
class TDVReportTempData {
public:
    virtual ~TDVReportTempData() = default;

    QString ReportName;
    QObject* Context = nullptr; // what the caller prints or stands on

    virtual void Create() {}

protected:
    // Shows the dialog; raises EAbort when the user cancels it.
    template <typename TDialog>
    void Ask(TDialog& Dialog)
    {
        Confirmed(Dialog.Execute());
    }

private:
    static void Confirmed(bool Confirmed);
};

// One run of a report: its queries and the values that layouts print. DataModuleCreate prepares them from the
// parameters, or from the caller's object:
//
//     class TShelfLifeReportData : public TDVReportData {
//     protected:
//         void DataModuleCreate() override
//         {
//             AddQuery("Lots", "SELECT ... WHERE P.EXPIRY_DATE <= :TO_DATE",
//                      {{"TO_DATE", Parameters<TShelfLifeTempData>().ToDate}});
//         }
//     };
class TDVReportData : public QObject {
    Q_OBJECT

public:
    std::unique_ptr<TDVReportTempData> TempData; // none for a report without parameters
    QObject* Context = nullptr;
    QStringList* DataStrings = nullptr; // texts of the caller, for blanks

    TDVReport Report;

    virtual void DataModuleCreate() {}

    // Opens the queries of a report with parameters, which may take long, while the user sees that it works.
    // Raises EAbort when he gives up.
    void OpenQueries();

protected:
    // A query under its name in layouts; it is opened when it is printed. A report
    // with parameters reads on a connection of its own, and all as of one moment,
    // however the tills sell meanwhile; any other in the program's transaction.
    TQuery& AddQuery(const QString& Pipeline, const QString& Sql, const TParams& Params = {});

    // Adds rows that read what they need through Transaction() when they are opened.
    void AddRows(const QString& Pipeline, std::unique_ptr<TDataSet> Rows);
    TTransaction& Transaction();

    template <typename T>
    const T& Parameters() const
    {
        const auto* Typed = dynamic_cast<const T*>(TempData.get());
        Check(Typed, "Report " + Report.ReportName + " has other parameters");
        return *Typed;
    }

private:
    TDatabase FDatabase;
    TTransaction FTransaction{FDatabase, TTransaction::EWait::Snapshot};
    std::vector<std::unique_ptr<TDataSet>> FQueries;
};
