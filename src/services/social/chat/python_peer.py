"""A chat server on Python's websockets, so that our client meets code that we did not write.

    python3 python_peer.py CERTIFICATE KEY PORT_FILE

It accepts only the player "a b" of the user "u1" with a valid token, does what each message names, and ends when its
standard input does.
"""
import asyncio
import base64
import hashlib
import hmac
import http
import json
import os
import ssl
import sys

import websockets
from websockets.legacy.server import serve as serve_sockets  # the newer one has no write_frame

ADDRESS = "/chat_server/api/v1/ws/es?social_id=a%20b&token="


def decoded(part):
    return base64.urlsafe_b64decode(part + "=" * (-len(part) % 4))


def is_valid(token):
    header, claims, signature = token.split(".")
    right = hmac.new(b"secret", f"{header}.{claims}".encode(), hashlib.sha256).digest()
    claims = json.loads(decoded(claims))
    return (
        hmac.compare_digest(decoded(signature), right)
        and not set(token) & set("=+/")
        and decoded(header) == b'{"alg":"HS256","typ":"JWT"}'
        and list(claims) == ["sub", "iss", "iat", "exp"]
        and (claims["sub"], claims["iss"], claims["exp"] - claims["iat"]) == ("u1", "game", 31104000)
    )


async def check_request(path, headers):
    is_player = path.startswith(ADDRESS) and is_valid(path[len(ADDRESS) :]) and headers["Authorization"] == "Bearer a b"
    return None if is_player or path == "/anybody" else (http.HTTPStatus.FORBIDDEN, [], b"")


async def endless():
    while True:
        yield "x" * 65536
        await asyncio.sleep(0)


async def obey(socket, message):
    if message == "fragments":
        await socket.send(["Grü", "ße ", "🦉"])
    elif message == "binary":
        await socket.send(b"\x89 dropped")
        await socket.send([b"a", b"\x89b"])
    elif message == "ping":
        await (await socket.ping())
        await socket.send("pong came")
    elif message.startswith("close "):
        await socket.close(int(message[6:]))
    elif message == "no status":
        await socket.write_frame(True, 8, b"")
    elif message == "broken text":
        await socket.write_frame(True, 1, b"\xff")
    elif message == "endless":
        await socket.send(endless())
    elif message == "cut":
        socket.transport.abort()
    else:
        await socket.send(message)


async def serve(socket, _path=None):
    try:
        async for message in socket:
            await obey(socket, message)
    except websockets.WebSocketException:
        pass


async def main(certificate, key, port_file):
    tls = ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER)
    tls.load_cert_chain(certificate, key)
    server = await serve_sockets(serve, "127.0.0.1", 0, ssl=tls, process_request=check_request, max_size=None)
    with open(port_file + ".part", "w") as file:
        file.write(str(server.sockets[0].getsockname()[1]))
    os.rename(port_file + ".part", port_file)
    await asyncio.to_thread(sys.stdin.read)
    os._exit(0)


asyncio.run(main(*sys.argv[1:]))
