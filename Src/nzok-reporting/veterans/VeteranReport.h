#pragma once

#include "Src/nzok-reporting/veterans/AccDocument.h"
#include "Src/nzok-reporting/veterans/VeteransClaim.h"

// The names of invoice lines, by which the printout finds them.
inline const QString VeteransItem = "РЕИМБУРСАЦИЯ - ВЕТЕРАНИ ОТ ВОЙНАТА",
                     InvalidsItem = "РЕИМБУРСАЦИЯ - ВОЕННОИНВАЛИДИ",
                     LightInvalidsItem = InvalidsItem + "  ДО 50%",
                     HeavyInvalidsItem = InvalidsItem + "  НАД 50%",
                     SufferersItem = "РЕИМБУРСАЦИЯ - ВОЕННОПОСТРАДАЛИ";

// An invoice to the fund for the medicines of veterans in a period, or the note that corrects it. For each
// EVeterans a period has one invoice, and at most one note.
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

    // Each of these is a unit of work, and draws the document's number when there is none yet. A refusal is a
    // sentence for the user.
    void IssueInvoice(EVeterans Whose, QDate First, QDate Last, QDate InvoiceDate);
    void RebuildInvoice(); // makes the lines anew from the present sales; number and dates stay
    void IssueNote(const TVeteranReportDocument& Invoice);
    void Delete();

private:
    void FillInvoiceItems();
    void Save();
};

// Fills in the prescribed quantity and the diagnosis where prescriptions of the period lack them.
void CompleteVeteranPrescriptionLines(QDate First, QDate Last);

QString VeteranSpecificationTitle(EVeterans Whose, bool IsCorrection, QDate First);
