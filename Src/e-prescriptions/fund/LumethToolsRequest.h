#pragma once

#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/e-prescriptions/messages/NHISMessages.h"

// A question to the fund by way of the tool server, the companion program that holds the pharmacy's
// signature. It says what is sent and keeps what was answered; LumethToolsExchange.h runs it.
class TLumethToolsRequest {
public:
    virtual ~TLumethToolsRequest() = default;

    bool HasError() const { return !ErrorMessage.isEmpty(); }
    QString ErrorMessage;
    bool IsAnswerLost = false; // the request went out, and may have been carried out

    QByteArray Command() const; // holds the signature's password; raises for a value that can't stand in it
    virtual QString PayloadFile() const { return {}; }
    void TakeReply(const QString& Reply);

protected:
    virtual QString GetAction() const = 0;
    virtual QStringList GetParams() const = 0; // these follow the action
    virtual void ParseReply(const QString& Reply) = 0;
};

class TLumethToolsValidateDoctorRequest : public TLumethToolsRequest {
public:
    explicit TLumethToolsValidateDoctorRequest(const TPrescriber& Prescriber) : Prescriber(Prescriber) {}

    const TPrescriber Prescriber;
    bool AccessGranted = true;
    bool IsValid = false;

private:
    QString GetAction() const override { return "isDoctorValid"; }
    QStringList GetParams() const override;
    void ParseReply(const QString& Reply) override;
};

class TLumethToolsPatientDiagnosesRequest : public TLumethToolsRequest {
public:
    enum EIdentifierKind { EGN, ForeignersNumber, EUCard, RevenueAgencyNumber, Convention };

    TLumethToolsPatientDiagnosesRequest(EIdentifierKind Kind, const QString& Identifier, QDate CheckDate)
        : IdentifierKind(Kind), Identifier(Identifier), CheckDate(CheckDate)
    {}

    const EIdentifierKind IdentifierKind;
    const QString Identifier;
    const QDate CheckDate;
    QList<TCertifiedDiagnosis> Diagnoses;

private:
    QString GetAction() const override { return "getDiagnoses"; }
    QStringList GetParams() const override;
    void ParseReply(const QString& Reply) override;
};

// Hands the fund a monthly report.
class TLumethToolsNzokFileRequest : public TLumethToolsRequest {
public:
    explicit TLumethToolsNzokFileRequest(const QString& FileName) : FFileName(FileName) {}

    QString DocumentNo; // the number that the fund gave the report
    QString PayloadFile() const override { return FFileName; }

private:
    QString GetAction() const override { return "uploadFile"; }
    QStringList GetParams() const override;
    void ParseReply(const QString& Reply) override;

    const QString FFileName;
};

class TLumethToolsNzokFileStatusRequest : public TLumethToolsRequest {
public:
    explicit TLumethToolsNzokFileStatusRequest(const QString& DocumentNo) : FDocumentNo(DocumentNo) {}

    QString ReplyText;

private:
    QString GetAction() const override { return "viewFileFullStatus"; }
    QStringList GetParams() const override;
    void ParseReply(const QString& Reply) override { ReplyText = Reply; }

    const QString FDocumentNo;
};
