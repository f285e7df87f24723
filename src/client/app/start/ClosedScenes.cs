/*
 * Builds the screens that take the place of the game during maintenance, a required update, a
 * suspension or a full disk. Each recipe hands its picture, title, text and button to Build, which
 * lays them out in one column, so a change there affects all four. What the recipes read from
 * ForceUpdateContainer and LacksRoomForContent is read once, while the scene is built, so it has
 * to be set before that.
 */
using Engine;
using Engine.Views;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public enum ForceUpdateReason { Global = 0, OtherDevice = 1 }

/// <summary>The server's information about the required version.</summary>
public static class ForceUpdateContainer
{
    /// <summary>
    /// Global until something sets it, because that is the enum's zero value.
    /// </summary>
    public static ForceUpdateReason Reason { get; set; }

    /// <summary>Null if the server has not named one.</summary>
    public static string? Version { get; set; }
}

/// <summary>The scenes in which the game can't be played. They give the reason and the only thing that the player can do.</summary>
public static class ClosedScenes
{
    private const string Quit = "UI/QuitGamePopup_QuitButton";
    private const float Width = 900;

    /// <summary>Whether there is only too little space for newer content, while the player's progress is saved.</summary>
    internal static bool LacksRoomForContent { get; set; }

    [SceneRecipe(nameof(KalnScene.Maintenance))]
    internal static void BuildMaintenance() =>
        Build("hammer", "UI/Maintenance_Title", text => text.Say("UI/Maintenance_Text"), "UI/GameIsOpen_TryAgain", () => Loader.LoadMeta());

    [SceneRecipe(nameof(KalnScene.ForceClientUpdate))]
    internal static void BuildForceClientUpdate() =>
        Build("block", "UI/ForceClientUpdate_Title", text => text.Say(KalnLocalization.ForceUpdate.Reason, ForceUpdateContainer.Reason, ForceUpdateContainer.Version), Quit, QuitUtil.QuitApplication);

    [SceneRecipe(nameof(KalnScene.Suspended))]
    internal static void BuildSuspended() =>
        Build("shield", "UI/Suspended_Title", text => text.Say("UI/Server_Banned"), Quit, QuitUtil.QuitApplication, AddWaysToHelp);

    [SceneRecipe(nameof(KalnScene.DiskFull))]
    internal static void BuildDiskFull()
    {
        // The flag changes only the words. Both buttons run the same action below, which saves
        // again before the player gets on.
        var (text, way) = LacksRoomForContent ? ("UI/DiskFull_Content", "UI/PauseMenu_Continue") : ("UI/DiskFull_Text", "UI/GameIsOpen_TryAgain");
        // Declared before the call because the tap action captures it. Build has returned the real
        // button by the time anyone can tap.
        Button button = null!;
        button = Build("chest", "UI/DiskFull_Title", words => words.Say(text), way, () =>
        {
            // Without a player there is nothing to save, so the tap does nothing and the scene
            // stays.
            if (Globals.Get()?.menuSystems?.Campaign?.Player is not { } player) return;
            // Has to come before the check, so that IsDiskFull is read after this attempt. If it
            // is still true, a message appears at the button and the player can tap again.
            player.Keep();
            if (player.IsDiskFull) Globals.Get()!.menuSystems.FlyoutManager.ShowGenericMessage("UI/DiskFull_Title", button.SceneObject);
            else Loader.GoOnAfterDiskFull();
        });
    }

    /// <summary>Adds the player's ID, which support needs for its answer.</summary>
    private static void AddWaysToHelp(EngineObject parent)
    {
        // Without the executor neither the ID nor the buttons are added, and only the quit button
        // is left.
        if (Globals.Get() is not { menuSystems.viewCommandExecutor: { } commands } globals) return;
        // Ends up empty if the services or the ID are missing. The label then gets the "no user
        // ID" term, and the copy button is left out.
        var userId = globals.gameServices?.clientSaveData.GetUserData().userId ?? "";
        Text("UI/Suspended_UserId", "body.center", parent).Say("UI/Suspended_UserId", ("USER_ID", userId == "" ? "UI/Settings_NoUserId" : userId));
        var ways = Row(parent, 12);
        ways.ExpandWidth = true;
        if (userId != "")
        {
            // Starts with an empty action because the real one needs the button itself, to place
            // the message, and that exists only after this call.
            var copy = Act("UI/Suspended_CopyUserId", "button", ways, () => { });
            copy.Clicked.Add(() =>
            {
                commands.Share(ViewCommandExecutor.ShareMode.Natively, userId, null);
                globals.menuSystems.FlyoutManager?.ShowGenericMessage("UI/Settings_Copied", copy.SceneObject);
            });
        }
        if (!string.IsNullOrEmpty(globals.globalValues?.supportUrl)) Act("UI/Settings_Help", "button", ways, commands.ContactCustomerSupport, "help");
        if (KalnLocalization.Languages.GetTermsOfServiceUrl() != "") Act("UI/Settings_Terms", "button", ways, () => commands.ShowTermsOfService(false), "script");
        if (KalnLocalization.Languages.GetPrivacyPolicyUrl() != "") Act("UI/Settings_Privacy", "button", ways, () => commands.ShowPrivacyPolicy(false), "lock");
    }

    /// <summary>
    /// Returns the button so that a caller can refer to it later. What addMore adds stands between
    /// the text and the button.
    /// </summary>
    private static Button Build(string thing, string title, Action<TextLabel> say, string button, Action onTap, Action<EngineObject>? addMore = null)
    {
        var canvas = Layer("Closed");
        canvas.Get<CanvasScaler>()!.WideReference = PageLayout.Wide;
        var ground = Shape.New<Image>("Ground", "ground", canvas).Stretch();
        (ground.Sprite, ground.Color, ground.KeepAspect) = (Sprite.White, Theme.Color("night"), false);
        Light("gold/30", canvas, Align.MiddleCenter, 0, 260, 2000, 1500);
        var all = Stack(canvas, 28);
        (all.ChildAlignment, all.RectTransform.SizeDelta) = (Align.MiddleCenter, new(Width, 0));
        // The column's height is set to 0 above, so its content has to determine it.
        all.SceneObject.Add<FitContent>().Height = true;
        // A low window has no space for the picture.
        if (Display.Size.Y > Display.Size.X / 2)
        {
            // At 1920 x 1080 the picture is shown, since 1080 is more than 960. At 1920 x 900 it
            // is left out.
            var picture = Shape.New<RectTransform>("Picture", "", all).Size(Width, 380);
            Thing(thing, "epic", picture, Align.MiddleCenter, 0, 0, 380);
        }
        Text(title, "display", all).Rim(5).Alignment = Align.MiddleCenter;
        // Created empty and filled by the callback, since the update text needs a reason and a
        // version while others need just a term.
        var words = Text("", "body.center", all);
        words.Wrap = true;
        say(words);
        addMore?.Invoke(all);
        return Act(button, "button.primary", all, onTap).Main();
    }
}
