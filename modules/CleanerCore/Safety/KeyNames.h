#pragma once

#include "CleanerCore/Safety/NamePattern.h"

/// How files are called that open something or prove who somebody is. Hold names against them in lower case:
/// what comes from Windows is written as it likes.
namespace KeyNames {

/// Password safes and what opens them. They are never touched, wherever they lie.
inline constexpr NamePatterns ofSafes = {"*.kdbx", "*.kdb", "*.psafe3", "*.keyx"};

/// People have these nowhere else. No folder of theirs goes that holds one.
inline constexpr NamePatterns ofPeople = {
    // Keys to other machines, letters, encrypted folders, tax offices and money.
    "id_rsa*", "id_dsa*", "id_ecdsa*", "id_ed25519*", "*.ppk", "private-keys-v1.d", "secring.gpg",
    "gocryptfs.conf", "masterkey.cryptomator*", "*.p12", "*.pfx", "signpri.key", "wallet.dat", "*.keys",
    // What opens an account after a phone was lost, and a computer that doesn't start.
    "*recovery*codes*.txt", "*backup*codes*.txt", "*recovery*key*.txt", "*recovery*key*.pdf",
    "security-key*.txt", "*emergency*kit*.pdf", "bitlocker*.txt",
    // The passwords of Firefox and their key.
    "logins.json", "key4.db"};

/// More of the kind, such as a wallet of Ethereum, and what takes a key back. Programs bring many along, to
/// try themselves out, so a folder with some in it may go.
inline constexpr NamePatterns ofProgramsToo = {"*.key", "*.pem",  "*.p8",      "*.jks", "*.keystore",
                                               "*.crt", "*.cer",  "*.der",     "*.age", "*.gpg",
                                               "*.rev", "*.ovpn", "*keyfile*", "utc--*"};

}  // namespace KeyNames
