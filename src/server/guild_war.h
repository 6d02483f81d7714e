// The guild wars of the local game server. A war begins when somebody asks for it, and goes on by itself.
#pragma once

class SocketIoServer;
class World;

// Lets the wars catch up with the clock, and tells whoever follows them.
void AdvanceGuildWars(World& world, SocketIoServer& sockets);
