using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>What several pages and popups show alike.</summary>
public static class ViewCommandHelper
{
    /// <summary>A member of a guild, by his own name.</summary>
    /// <param name="handleOnAvatarClicked">With what was tapped. None lets the member only be looked at.</param>
    public static PlayerIdentityWidget.ViewData CreatePlayerIdentityData(GuildMemberDto guildMemberDto, Action<PlayerIdentityWidget.ViewData, Transform>? handleOnAvatarClicked) =>
        new(guildMemberDto.displayName ?? "", guildMemberDto.CreateAvatarData(), handleOnAvatarClicked);
}
