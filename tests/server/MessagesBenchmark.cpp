// What a message costs beyond its cipher and its code, which nothing could spare.
#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>

#include "data/Settings.h"
#include "engine/Json.h"
#include "server/CardMessage.h"
#include "server/MessageSeal.h"
#include "server/MetaResponse.h"
#include "standin/ServerReply.h"

namespace
{

std::string WriteBenchmarkRequest()
{
    return WriteRequest({.s = CardMessage::Texts{std::string(450, 'x'), std::string(450, 'y')}, .i = CardMessage::Numbers{1, 2, 3}},
                        {.n = 7, .p = "0123456789", .k = "42", .t = 15'778'368'000});
}

/// Of 1 KB, of texts that hardly pack, as most of the server's are.
std::string WriteBenchmarkReply()
{
    std::string text;
    for (std::uint32_t i = 0, number = 1; i < 900; ++i)
        text += static_cast<char>('A' + ((number = number * 1664525 + 1013904223) >> 16) % 50);
    std::ranges::replace(text, '\\', 'x');
    return fmt::format(R"([{{"CID": 6, "S": ["{}", "{}"], "I": [1, 2, 3]}}, {{"CID": 19, "N": 8}}])", text.substr(450),
                       text.substr(0, 450));
}

/// A request of 1 KB is written and sealed; its reply is opened and read.
void ServerMessages(benchmark::State& state)
{
    Settings::Load("sample/settings.json");
    const std::string reply = SealReply(WriteBenchmarkReply());
    for (auto _ : state) {
        benchmark::DoNotOptimize(SealedMessage::Seal(WriteBenchmarkRequest()));
        const MetaResponse response(reply);
        benchmark::DoNotOptimize(response.data[0].As<CardMessageResponseGeneric>());
    }
}
BENCHMARK(ServerMessages);

/// AES and HMAC of the same bytes.
void ServerMessagesBare(benchmark::State& state)
{
    unsigned char key[32]{}, vector[16]{}, code[16];
    std::string request = WriteBenchmarkRequest(), reply = SealReply(WriteBenchmarkReply());
    reply.resize(reply.size() - sizeof code);
    const auto run = [&](const std::string& text, int encrypt) {
        std::string result(text.size() + sizeof vector, '\0');
        auto* bytes = reinterpret_cast<unsigned char*>(result.data());
        const auto* input = reinterpret_cast<const unsigned char*>(text.data());
        int size = 0;
        EVP_CIPHER_CTX* context = EVP_CIPHER_CTX_new();
        EVP_CipherInit_ex2(context, EVP_aes_256_cbc(), key, vector, encrypt, nullptr);
        EVP_CipherUpdate(context, bytes, &size, input, int(text.size()));
        EVP_CIPHER_CTX_free(context);
        HMAC(EVP_md5(), key, sizeof code, encrypt ? bytes : input, text.size(), code, nullptr);
        benchmark::DoNotOptimize(code);
    };
    for (auto _ : state) {
        run(request, true);
        run(reply, false);
    }
}
BENCHMARK(ServerMessagesBare);

} // namespace
