#pragma once

#include "Src/nzok-reporting/veterans/AccDocument.h"
#include "Src/nzok-reporting/veterans/VeteransClaim.h"

// What the lines of the invoices are called; the printout finds them by their names.
inline const QString VeteransItem = "РЕИМБУРСАЦИЯ - ВЕТЕРАНИ ОТ ВОЙНАТА",
                     InvalidsItem = "РЕИМБУРСАЦИЯ - ВОЕННОИНВАЛИДИ",
                     LightInvalidsItem = InvalidsItem + "  ДО 50%",
                     HeavyInvalidsItem = InvalidsItem + "  НАД 50%",
                     SufferersItem = "РЕИМБУРСАЦИЯ - ВОЕННОПОСТРАДАЛИ";

// An invoice to the fund for the medicines of veterans in a period, or the note that corrects it. A period
// has one invoice for each EVeterans, and that one note.
class TVeteranReportDocument : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(int, ID, -1)
    PUBLISHED(QDate, StartDate)
    PUBLISHED(QDate, EndDate)
    PUBLISHED(QVariant, AccDocumentID)
    PUBLISHED(QDateTime, CreateDate)

public:
    TAccDocument AccDoc;

    bool Load(int ID);
    bool LoadInvoice(EVeterans Whose, QDate First, QDate Last); // of exactly that period
    bool LoadNoteTo(const TVeteranReportDocument& Invoice);
    bool LoadOfDocument(int AccDocumentID);
    bool IsStored() const { return ID() > 0; }

    // Each is a unit of work, and draws the number where there is none yet. They refuse with a sentence.
    void IssueInvoice(EVeterans Whose, QDate First, QDate Last, QDate InvoiceDate);
    void RebuildInvoice(); // from what the sales say now; number and dates stay
    void IssueNote(const TVeteranReportDocument& Invoice);
    void Delete();

private:
    void FillInvoiceItems();
    void Save();
};

// Fills in what prescriptions of the period lack: the quantity prescribed, and the diagnosis.
void CompleteVeteranPrescriptionLines(QDate First, QDate Last);

QString VeteranSpecificationTitle(EVeterans Whose, bool IsCorrection, QDate First);
