#pragma once
#include "engine/files/files.h"
#include "web_server.h"

#include <openssl/sha.h>

// The server's side of the protocol. What it receives has under 126 bytes.
struct WebSocketPeer {
    enum Kind { Text = 1, Bye = 8, Ping = 9, Pong = 10 };
    Peer& peer;
    std::string head;
    bool Accept() {
        head = peer.ReadHead();
        const size_t field = head.find("Sec-WebSocket-Key: ");
        if (field == head.npos) return false;          // the game has left before it said a word
        std::string key = head.substr(field + 19, 24) + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11", hash(20, 0);
        SHA1(reinterpret_cast<const uint8_t*>(key.data()), key.size(), reinterpret_cast<uint8_t*>(hash.data()));
        return peer.Write("HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
                          "Sec-WebSocket-Accept: " + engine::Base64(hash) + "\r\n\r\n");
    }
    static std::string Head(int kind, uint64_t size) {
        std::string head{char(0x80 | kind), char(size < 126 ? size : size < 65536 ? 126 : 127)};
        for (int byte = size < 126 ? 0 : size < 65536 ? 2 : 8; byte--;) head += char(size >> (8 * byte));
        return head;
    }
    bool Send(int kind, std::string text) { return peer.Write(Head(kind, text.size()) + text); }
    bool Close(int code, const std::string& reason = {}) { return Send(8, std::string{char(code >> 8), char(code)} + reason); }
    int Receive(std::string& text) {                  // the frame's kind, 0 when the client is gone
        std::string start = peer.Read(2), mask = peer.Read(4);
        if (!peer.Good()) return 0;
        text = peer.Read(start[1] & 127);
        for (size_t i = 0; i < text.size(); ++i) text[i] ^= mask[i % 4];
        return start[0] & 15;
    }
};
