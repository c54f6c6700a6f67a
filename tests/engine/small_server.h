/*
 * Answers HTTP requests on the loopback address from a thread of its own, so that client code can
 * be tested without a network. The constructor binds and listens before it starts the thread, so
 * Address() is usable at once. The thread takes one caller at a time: it reads the request,
 * records it under the mutex, asks the given function for a reply, sends it and closes the
 * connection. A delayed reply therefore holds up the next caller too.
 */
#pragma once
#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <cstdlib>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// A small web server on this machine, for tests. Each request is answered by a function; all are written down.
class SmallServer {
 public:
  struct Request {
    std::string method, path, body;  // the path with its query
  };
  struct Reply {
    int status = 200;
    std::string body, head;  // head: more lines, each with its end
    int delayMilliseconds = 0;
  };

  // The port is left at 0, so the system picks a free one, and getsockname tells which. The
  // function given here runs on the server's thread, outside the mutex.
  explicit SmallServer(std::function<Reply(const Request&)> answer) : answer_(std::move(answer)) {
    socket_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* any = reinterpret_cast<sockaddr*>(&address);
    if (bind(socket_, any, size) != 0 || listen(socket_, 16) != 0 || getsockname(socket_, any, &size) != 0)
      std::abort();
    port_ = ntohs(address.sin_port);
    thread_ = std::thread([this] { serve(); });
  }
  // The flag is set before the shutdown wakes accept, so the loop ends instead of trying again.
  // The socket is closed after the join, when the thread can't use its number any more.
  ~SmallServer() {
    stopping_ = true;
    shutdown(socket_, SHUT_RDWR);
    thread_.join();
    close(socket_);
  }
  SmallServer(const SmallServer&) = delete;
  SmallServer& operator=(const SmallServer&) = delete;

  std::string Address(const std::string& path = "/") const {
    return "http://127.0.0.1:" + std::to_string(port_) + path;
  }
  std::vector<Request> Requests() {
    std::lock_guard lock(mutex_);
    return requests_;
  }

 private:
  void serve() {
    while (!stopping_) {
      int caller = accept(socket_, nullptr, nullptr);
      if (caller < 0) continue;
      Request request = read(caller);
      {
        // Recorded before the answer goes out: a test that has its reply finds the request in
        // Requests().
        std::lock_guard lock(mutex_);
        requests_.push_back(request);
      }
      Reply reply = answer_(request);
      // Waits in steps of 10 ms, so 25 becomes 30, and stops early when the server is being
      // destroyed.
      for (int waited = 0; waited < reply.delayMilliseconds && !stopping_; waited += 10) usleep(10000);
      std::string text = "HTTP/1.1 " + std::to_string(reply.status) +
                         " X\r\nConnection: close\r\nContent-Length: " + std::to_string(reply.body.size()) + "\r\n" +
                         reply.head + "\r\n" + reply.body;
      for (size_t at = 0; at < text.size();) {
        // send may take only a part of the text; MSG_NOSIGNAL turns a caller who hung up into an
        // error instead of a signal that ends the tests.
        ssize_t sent = send(caller, text.data() + at, text.size() - at, MSG_NOSIGNAL);
        if (sent <= 0) break;
        at += static_cast<size_t>(sent);
      }
      close(caller);
    }
  }

  static Request read(int caller) {
    std::string text;
    char buffer[4096];
    size_t end = text.npos, length = 0;
    // Reads until the head and the told length of the body are there. With the blank line at 56
    // and a Content-Length of 5, that is 65 bytes.
    while (end == text.npos || text.size() < end + 4 + length) {
      ssize_t got = recv(caller, buffer, sizeof buffer, 0);
      if (got <= 0) break;
      text.append(buffer, static_cast<size_t>(got));
      end = text.find("\r\n\r\n");
      size_t told = text.find("Content-Length: ");
      if (told != text.npos) length = std::strtoul(text.c_str() + told + 16, nullptr, 10);
    }
    Request request;
    // In "GET /a?b HTTP/1.1" the spaces are at 3 and 8, which gives the path "/a?b". Without both
    // spaces or the end of the head, the request stays empty, but it is still recorded and
    // answered.
    size_t space = text.find(' '), second = text.find(' ', space + 1);
    if (second == text.npos || end == text.npos) return request;
    request.method = text.substr(0, space);
    request.path = text.substr(space + 1, second - space - 1);
    request.body = text.substr(end + 4);
    return request;
  }

  std::function<Reply(const Request&)> answer_;
  int socket_ = -1, port_ = 0;
  std::atomic<bool> stopping_{false};
  std::mutex mutex_;
  std::vector<Request> requests_;
  std::thread thread_;
};
