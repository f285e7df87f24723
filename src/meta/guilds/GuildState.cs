using KalnCore;

namespace KalnMeta;

/// <summary>What the client knows of a guild.</summary>
public class GuildState
{
    public string? Id;
    public string? Name;
    public Level Level = new(1);
    public int Xp;
    public List<GuildMember> Members = [];
}
