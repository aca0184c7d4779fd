#pragma once

#include <QString>

// Scanned papers of a customer, kept in the database.

QString FileSizeText(qint64 Bytes);              // "512B", "12,34kB", "1,50MB"
void CheckCustomerFileSize(const QString& Path); // raises for one that is larger than the pharmacy allows

int AddCustomerFile(int CustomerID, const QString& Name, const QString& Description, const QString& Path);
void SaveCustomerFileAs(int ID, const QString& Path);
void DeleteCustomerFile(int ID);

// Is it a text or a picture? Anything else might be a program, and is never started from here.
bool IsViewableFile(const QString& FileName);
