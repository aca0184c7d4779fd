#pragma once

#include <QDateTime>
#include <QStringList>

enum TFiscalDeviceType : quint8 { dtDatecs, dtEltrade, dtDaisy, dtTremol, dtDatecsX };

// The workstation's fiscal device: its port, its family and who works on it.
struct TFiscalDeviceComSettings {
    int BaudRate = 115200;
    QString ComPort = "COM1";
    TFiscalDeviceType DeviceType = dtDatecs;
    int OperatorNumber = 1;
    int WorkStationNumber = 1;
    QString OperatorPassword = "5829";
    QString OperatorName = "Оператор";
    QString FPFiscalModuleNumber = {}; // as the device last reported it
    QString FPSerialNumber = {};       // as the device last reported it
    bool IsKeyPadFiscalDevice = false; // dtDatecs: a cash register with keys, not a printer
    int SaleCorOperatorNumber = 1;
    QString SaleCorOperatorPassword = "5829";
    bool UsePinPad = false; // dtDatecsX: cards are paid through the device's own terminal
    bool OpenDrawerOnCashPayments = false;
};

TFiscalDeviceComSettings& FDComSettings();

enum TFDStornoType : quint8 { stOperatorError, stReturn, stTaxBaseReduction };

// The sale that a storno receipt refunds.
struct TFiscalDeviceStornoSettings {
    bool IsInvoice = false; // it had an invoice: the receipt is printed as a credit note
    QString StUNP = {};
    QString DocumentNo = {};
    QString StFMin = {};
    QString StornoReason = {};
    QString InvoiceNo = {}; // of the credit note
    QDateTime StDateTime = {};
    TFDStornoType StornoType = stReturn;
    QString SaleInvoiceNo = {};
};

// The options of the workstation that the protocols and
// their logs need. Whoever loads the options fills them in.
struct TFiscalDeviceOptions {
    int N18FDDeviceType = 0;
    bool N18LogFPCommands = false;
    bool N18LogFPCommandsExt = false;
    bool N18UseDaisyDateTimeFormat2 = false;
    int N18OverrideEltradeCardPaymentNumber = 0;
    int N18OverrideZekaCardPaymentNumber = 0;
    QString ProgramFolder = {}; // empty: where the program's file is
};

TFiscalDeviceOptions& FDOptions();
QString FDProgramFolder();

// What the user chooses from, for the values 1 to 6 of N18FDDeviceType, and the reasons of a storno.
const QStringList& N18DeviceTypeNames();
const QStringList& StornoTypeNames();

TFiscalDeviceType N18DeviceTypeToFamily(int N18FDDeviceType, bool& IsKeyPadFiscalDevice);

int N18DeviceLineWidth(int N18FDDeviceType); // in characters; raises for an unknown device

// Puts the operators with which the chosen device leaves its factory into the settings.
void SetDefaultFDOperators();
