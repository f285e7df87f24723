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

    public void Set(string userId, string? displayName, AvatarData avatar, bool me, int heroLevel) =>
        (this.userId, this.displayName, this.avatar, this.me, this.heroLevel) = (userId, displayName, avatar, me, heroLevel);
    public void Set(SocialUser other) => Set(other.userId, other.displayName, other.avatar, other.me, other.heroLevel);
    public void Update(string? displayName, AvatarData avatar) => (this.displayName, this.avatar) = (displayName, avatar);
}

/// <summary>Somebody who wants to join the player's guild.</summary>
public class JoinGuildRequestUser
{
    public SocialUser user = new();
    public DateTime appliedOn;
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
