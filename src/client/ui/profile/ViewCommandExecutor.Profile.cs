/*
 * Opens the profile popup for the player or for somebody else, and carries a new name or picture
 * into the guild. The ways of opening share one menu, and callers that want to hear of its closing
 * have their callbacks added before it is shown. The two update methods first change the player's
 * progression and then call ShowInGuild, which reads the values back from there, so this order has
 * to stay.
 */
using KalnMeta;

namespace KalnClient;

// Profiles of players
public sealed partial class ViewCommandExecutor
{
    public void ShowCurrentPlayerProfilePopup(ScreenVisibilityCallbacks? screenVisibilityCallbacks)
    {
        menus.playerProfile.Get()!.AddCallbacks(screenVisibilityCallbacks);
        menus.playerProfile.Get()!.ShowForCurrentPlayer();
    }

    public void ShowPlayerProfilePopup(string userId, string name, AvatarData avatar)
    {
        // Compares with the id of the player's own guild membership, so that one's own entry leads
        // to the own profile.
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

    public ChangePlayerNameResult UpdatePlayerName(string name)
    {
        var result = menus.Player.playerProgression.ChangeName(name);
        // A refused name changes nothing in the guild. The caller learns the outcome from the
        // result.
        if (result == ChangePlayerNameResult.OK) ShowInGuild();
        return result;
    }

    public void UpdatePlayerAvatar(AvatarData avatar)
    {
        menus.Player.playerProgression.ChangeAvatar(avatar);
        ShowInGuild();
    }

    /// <summary>Updates the player's name and picture in the guild: in its chat, its war and an open list of members.</summary>
    private void ShowInGuild()
    {
        // Without a guild there is nothing to update.
        if (Guild.GetMyGuildMember() is not { } member) return;
        var (name, avatar) = (menus.Player.playerProgression.GetName(), menus.Player.playerProgression.GetSelectedAvatar());
        member.user.Update(name, avatar);
        Guild.HandleGuildStateChangeForChat();
        menus.Player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().State?.UpdateGuildMember(member.UserId, name, avatar);
        menus.guildDetails.Try(popup => popup.UpdateGuildMemberInternally(member.UserId));
    }
}
