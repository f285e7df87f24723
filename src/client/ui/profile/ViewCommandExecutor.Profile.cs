using KalnMeta;

namespace KalnClient;

// Who players are
public sealed partial class ViewCommandExecutor
{
    public void ShowCurrentPlayerProfilePopup(ScreenVisibilityCallbacks? screenVisibilityCallbacks)
    {
        menus.playerProfile.Get()!.AddCallbacks(screenVisibilityCallbacks);
        menus.playerProfile.Get()!.ShowForCurrentPlayer();
    }

    public void ShowPlayerProfilePopup(string userId, string name, AvatarData avatar)
    {
        if (userId == menus.Player.guildProgression.GetMyGuildMember()?.UserId) ShowCurrentPlayerProfilePopup(null);
        else menus.playerProfile.Get()!.ShowFor(userId, name, avatar);
    }

    public void ShowPlayerProfilePopup(PvpEncounter pvpEncounter) =>
        ShowPlayerProfilePopup(pvpEncounter.opponentId ?? "", pvpEncounter.opponentName ?? "", pvpEncounter.opponentProgressionData.avatar);

    public void ShowEditAvatar(AvatarData avatar, GuildState? guildState, ScreenVisibilityCallbacks? screenVisibilityCallbacks)
    {
        menus.playerProfile.Get()!.AddCallbacks(screenVisibilityCallbacks);
        menus.playerProfile.Get()!.ShowOnlyAvatars(avatar, guildState);
    }

    public void ShowEditAvatar(AvatarData avatar, Action onClosed) => ShowEditAvatar(avatar, menus.Player.guildProgression.GetCurrentGuildState(), new() { OnOneShotStartedHiding = _ => onClosed?.Invoke() });

    /// <summary>A guild shows the new name, also in its chat.</summary>
    public ChangePlayerNameResult UpdatePlayerName(string name)
    {
        var result = menus.Player.playerProgression.ChangeName(name);
        if (result != ChangePlayerNameResult.OK || menus.Player.guildProgression.GetMyGuildMember() is not { } member) return result;
        member.user.Update(menus.Player.playerProgression.GetName(), member.avatar);
        menus.Player.guildProgression.HandleGuildStateChangeForChat();
        return result;
    }

    public void UpdatePlayerAvatar(AvatarData avatar)
    {
        menus.Player.playerProgression.ChangeAvatar(avatar);
        if (menus.Player.guildProgression.GetMyGuildMember() is not { } member) return;
        member.user.Update(member.PlayerName, avatar);
        menus.Player.guildProgression.HandleGuildStateChangeForChat();
    }
}
