/*
 * Answers simple HTTP requests without a thread of its own: connections move on only while Poll
 * runs the io_context. An accepted client has its head read up to the blank line and then joins
 * Waiting. Poll takes at most one client from there per call, has the callback make the page and
 * starts the write, whose rest goes on in later polls. Pending handlers and Waiting own the
 * clients; Clients merely watches them for their deadline.
 */
#include "engine/services/http_listener.h"

#include <asio/ip/tcp.hpp>
#include <asio/read_until.hpp>
#include <asio/streambuf.hpp>
#include <asio/write.hpp>
#include <chrono>
#include <deque>
#include <istream>

#include "engine/core/time.h"

namespace Engine {

using asio::ip::tcp;

struct HttpListener::State {
    /// One browser at the door. What it sends is bounded, in size and by the time it takes.
    struct Client {
        explicit Client(tcp::socket socket) : Socket(std::move(socket)) {}

        tcp::socket Socket;
        // A head that exceeds this fails the read; the handler then lets go of the client, which
        // closes the socket.
        asio::streambuf Head{16 * 1024};
        std::string Answer;
        Request Asked;
        // Counted from the acceptance, for reading, waiting and writing together.
        const double Deadline = Clock::Steady() + 10;
    };

    explicit State(uint16_t port) : Door(Io, {tcp::v4(), port}) { Accept(); }

    void Accept() {
        IsAccepting = true;
        Door.async_accept([this](const std::error_code& error, tcp::socket socket) {
            // Without a free descriptor every attempt fails at once, so the next one waits for the next poll.
            IsAccepting = !error;
            if (error) return;
            const auto client = std::make_shared<Client>(std::move(socket));
            Clients.push_back(client);
            Read(client);
            Accept();
        });
    }

    void DropSlowClients() {
        std::erase_if(Clients, [](const std::weak_ptr<Client>& known) {
            // An expired entry is a client already finished. Closing a slow one cancels its
            // pending read or write, whose handler then releases it.
            const auto client = known.lock();
            if (client && Clock::Steady() < client->Deadline) return false;
            if (client) client->Socket.close();
            return true;
        });
    }

    void Read(std::shared_ptr<Client> client) {
        asio::async_read_until(
            client->Socket, client->Head, "\r\n\r\n", [this, client](const std::error_code& error, size_t) {
                if (error) return;
                std::string method, target;
                std::istream(&client->Head) >> method >> target;
                if (method != "GET") return Write(client, "405 Method Not Allowed", "");
                // "/status?filter=error" splits into "/status" and "filter=error". Without a
                // question mark both positions end up at the size, so the query is empty.
                const size_t question = std::min(target.find('?'), target.size());
                client->Asked = {target.substr(0, question), target.substr(std::min(question + 1, target.size()))};
                Waiting.push_back(client);
            });
    }

    void Write(std::shared_ptr<Client> client, const std::string& status, const std::string& page) {
        client->Answer = "HTTP/1.1 " + status + "\r\nContent-Type: text/html; charset=utf-8\r\nContent-Length: " +
                         std::to_string(page.size()) + "\r\nConnection: close\r\n\r\n" + page;
        // The buffer only points to Answer, so the handler holds the client until the write ends.
        // Its release then closes the connection, as the header announced.
        asio::async_write(client->Socket, asio::buffer(client->Answer), [client](const std::error_code&, size_t) {});
    }

    // Declared first and so destroyed last, since the acceptor and the sockets need their
    // io_context.
    asio::io_context Io;
    tcp::acceptor Door;
    std::deque<std::shared_ptr<Client>> Waiting;
    std::deque<std::weak_ptr<Client>> Clients;
    bool IsAccepting = false;
};

HttpListener::HttpListener(uint16_t port) : state_(std::make_unique<State>(port)) {}

// Defined here because unique_ptr needs the complete State to delete it.
HttpListener::~HttpListener() = default;

uint16_t HttpListener::Port() const { return state_->Door.local_endpoint().port(); }

bool HttpListener::Poll(const std::function<std::string(const Request&)>& answer) {
    state_->DropSlowClients();
    if (!state_->IsAccepting) state_->Accept();
    // Once it has run out of work, an io_context stays stopped, and poll would return without
    // doing anything.
    state_->Io.restart();
    state_->Io.poll();
    if (state_->Waiting.empty()) return false;
    const auto client = state_->Waiting.front();
    state_->Waiting.pop_front();
    try {
        // The page is made before Write begins, so a failure in the callback has sent nothing yet
        // and the 500 is the only answer.
        state_->Write(client, "200 OK", answer(client->Asked));
    } catch (...) {
        state_->Write(client, "500 Internal Server Error", "");
        throw;
    }
    return true;
}

}  // namespace Engine
