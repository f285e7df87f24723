using Engine;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Tells members that the guild is suspended, and why. They can leave it.</summary>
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

    /// <returns>Whether the guild is suspended. Nothing else of the guild is shown then.</returns>
    public bool TryShow()
    {
        var isSuspended = _guildProgression.IsGuildSuspended();
        SceneObject.SetActive(isSuspended);
        // The server's message can contain terms, so that it is composed again when the language changes.
        if (isSuspended) _messageText.Say(() => KalnLocalization.GetCompositeText(_guildProgression.GetGuildSuspendedMessage()));
        return isSuspended;
    }
}
