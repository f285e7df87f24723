using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>Data that several pages and popups show in the same way.</summary>
public static class ViewCommandHelper
{
    /// <summary>The picture and name of a guild's member.</summary>
    /// <param name="handleOnAvatarClicked">Called with the tapped object; null when the member can't be tapped.</param>
    public static PlayerIdentityWidget.ViewData CreatePlayerIdentityData(GuildMemberDto guildMemberDto, Action<PlayerIdentityWidget.ViewData, Transform>? handleOnAvatarClicked) =>
        new(guildMemberDto.displayName ?? "", guildMemberDto.CreateAvatarData(), handleOnAvatarClicked);
}
