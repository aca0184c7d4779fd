#pragma once

#include <QString>

// Scanned papers of a customer, kept in the database.

QString FileSizeText(qint64 Bytes);              // "512B", "12,34kB", "1,50MB"
void CheckCustomerFileSize(const QString& Path); // raises when the file is larger than the pharmacy allows

int AddCustomerFile(int CustomerID, const QString& Name, const QString& Description, const QString& Path);
void SaveCustomerFileAs(int ID, const QString& Path);
void DeleteCustomerFile(int ID);

// Whether a file is a text or a picture. Any other might be a program, and is never opened from here.
bool IsViewableFile(const QString& FileName);
