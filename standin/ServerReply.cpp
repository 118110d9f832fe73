/*
 * Turns reply JSON into one string: the sealed text, then its code, unseparated.
 */
#include "standin/ServerReply.h"

#include "data/LZ4Ash.h"
#include "server/MessageSeal.h"

std::string SealReply(std::string_view json)
{
    std::string frame;
    SealedMessage sealed = SealedMessage::Seal(LZ4Ash::Pack(json, frame));
    return std::move(sealed.text) + sealed.code;
}
