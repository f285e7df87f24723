using Newtonsoft.Json;

namespace KalnMeta;

public class SocialUser
{
    public string userId = "";
    public string? displayName;
    public AvatarData avatar = new();
    /// <summary>It is the player.</summary>
    public bool me;
    public int heroLevel;
}

public class GuildMember
{
    public SocialUser user = new();
    public GuildMemberRole role;
    public DateTime lastActivityOn;
    public Dictionary<string, int>? seasonBuffContributions;

    [JsonIgnore] public string UserId => user.userId;
    [JsonIgnore] public string? PlayerName => user.displayName;
    [JsonIgnore] public bool IsMe => user.me;
}
