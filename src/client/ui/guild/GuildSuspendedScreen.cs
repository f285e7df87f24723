using Engine;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The guild may not do anything for now. Members read why, and can leave.</summary>
public sealed class GuildSuspendedScreen : Behaviour
{
    private IGuildProgression _guildProgression = null!;
    private TextLabel _messageText = null!;

    public static GuildSuspendedScreen Create(MenuSystems menus, EngineObject parent)
    {
        var stack = Stack(parent, 28);
        (stack.ChildAlignment, stack.ExpandWidth) = (Align.MiddleCenter, false);
        var it = stack.SceneObject.Add<GuildSuspendedScreen>();
        it._guildProgression = menus.Player.guildProgression;
        Thing("shield", "common", stack, Align.MiddleCenter, 0, 0, 260).Flow();
        Text("UI/GuildsScreen_Suspended_Title", "title.center", stack);
        it._messageText = Text("", "body.center", stack).In("muted+30");
        Act("UI/GuildsScreen_Suspended_Leave", "button.danger", stack, menus.viewCommandExecutor.ShowLeaveGuildPopup).Main();
        it.SceneObject.SetActive(false);
        return it;
    }

    /// <returns>Whether the guild is suspended; then nothing else of it is to be shown.</returns>
    public bool TryShow()
    {
        var isSuspended = _guildProgression.IsGuildSuspended();
        SceneObject.SetActive(isSuspended);
        // Terms inside the server's message follow the language.
        if (isSuspended) _messageText.Say(() => KalnLocalization.GetCompositeText(_guildProgression.GetGuildSuspendedMessage()));
        return isSuspended;
    }
}
