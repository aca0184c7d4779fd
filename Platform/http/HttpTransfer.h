#pragma once

#include <QDeadlineTimer>
#include <QNetworkReply>
#include <QNetworkRequest>

#include <atomic>

class QNetworkCookieJar;

// One request from its first byte to the last of the answer, run in a thread of its own so that the one that
// asked can choose how it waits. It goes out once, whatever becomes of the answer. Ends early when its thread
// is told to quit.
class THTTPTransfer {
public:
    // Only the body of a success is written to the answer.
    THTTPTransfer(const QNetworkRequest& Request, const QByteArray& Verb, const QByteArray& Body,
                  QIODevice& Answer)
        : FRequest(Request), FVerb(Verb), FBody(Body), FAnswer(Answer)
    {}

    // Limits for callers that don't take an answer of any length, at any time.
    QDeadlineTimer Deadline{QDeadlineTimer::Forever};
    qint64 MostBytes = 0;                 // 0: as many as come
    QNetworkCookieJar* Cookies = nullptr; // shared with earlier requests; nullptr: none are kept

    void Run();

    // Bytes received and expected. They change while it runs.
    std::atomic<qint64> Done = 0;
    std::atomic<qint64> Total = 0;

    // Known when it has run. CheckSucceeded raises unless the answer is complete and a success.
    int Status() const { return FStatus; } // 0 when the server didn't answer
    void CheckSucceeded() const;

private:
    void TakeAnswer(QNetworkReply& Reply);
    bool IsTooLong() const { return MostBytes > 0 && FReceived > MostBytes; }
    bool IsCut(const QNetworkReply& Reply) const;

    const QNetworkRequest FRequest;
    const QByteArray FVerb;
    const QByteArray FBody;
    QIODevice& FAnswer;

    qint64 FReceived = 0;
    int FStatus = 0;
    QString FReason;
    QNetworkReply::NetworkError FError = QNetworkReply::NoError;
    QString FErrorText;
};
