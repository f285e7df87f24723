/*
 * Drives the profile screens of a running game and checks what the player's progression, the guild
 * data and the scene hold afterwards. A test opens a page in the world, lets time pass with Wait
 * so that the widgets come up, and then taps buttons by their terms or calls a view command
 * directly. The value to compare with is read before the action, because the progression objects
 * are live and change beneath the test. Choose and Widgets find entries inside scrolling lists, so
 * a picture shown elsewhere on the page is not taken for one that can be chosen.
 */
using Engine;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class ProfileTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance of the class for each test, so a test starts with its own world
    /// and page, and Dispose takes the world down before the next one.
    /// </summary>
    private readonly World _world = new(new(540, 960));
    private readonly ProfilePage _page = new();

    public void Dispose() => _world.Dispose();

    [Fact]
    public void ANewFaceIsWornOnceItIsConfirmed()
    {
        var player = _page.Begin(ProfilePage.Avatars).Player.playerProgression;
        _world.Wait();
        var before = player.GetSelectedAvatar();
        // It must be unlocked and differ from the one that is worn, otherwise the comparison after
        // the tap would prove nothing. First throws if the player has no such face.
        var other = player.GetAllAvatars().First(avatar => player.IsAvatarUnlocked(avatar.avatarId) == AvatarUnlockType.Unlocked && avatar.avatarId != before.AvatarId).avatarId;
        Choose(other);
        // A choice is only a preview: after the widget was pressed the stored avatar is still the
        // old one, and it changes with the tap on Use.
        Assert.Equal(before, player.GetSelectedAvatar());
        _world.Tap("UI/PlayerProfilePopup_Use");
        // The copy made by "with" differs in the face alone, so this also fails if the frame
        // changed along with it.
        Assert.Equal(before with { AvatarId = other }, player.GetSelectedAvatar());

        // What is locked can be looked at, but not worn.
        _world.Tap("UI/PlayerProfilePopup_EditAvatar");
        _world.Tap("UI/PlayerProfilePopup_Frames");
        // Null takes whichever face comes first, because here only the frame matters.
        Choose(null, "frameStar");
        var locked = Widgets<PlayerAvatarWidget>().Single(it => it.Avatar.FrameId == "frameStar").GetInChildren<PlayerAvatarFrame>().Single();
        Assert.All(locked.Edge.GetInChildren<Image>(), part => Assert.Same(Art.Materials.Grey, part.Material));
        _world.Tap("UI/PlayerProfilePopup_Use");
        // Use was tapped with the locked frame chosen, and the frame worn before must still be
        // there.
        Assert.Equal(before.FrameId, player.GetSelectedAvatar().FrameId);
        Choose(null, "frameBlue");
        _world.Tap("UI/PlayerProfilePopup_Use");
        // The frame is added to the face that was put on earlier. Neither the refused frame nor
        // the new one may have reset it.
        Assert.Equal(new(other, "frameBlue"), player.GetSelectedAvatar());
    }

    [Fact]
    public void APageOfPicturesLetsThemGo()
    {
        var menus = _page.Begin(ProfilePage.Avatars);
        _world.Wait();
        // The lower bound matters most: at least 10 groups must be in use now, or the single one
        // left at the end would not show that anything was let go.
        Assert.InRange(KalnAssets.UsedGroups.Count, 10, 1000);
        menus.HideAllMenus();
        _world.Wait();
        // The page itself stays, with the picture that the player has and the heroes in his hall.
        Assert.Single(KalnAssets.UsedGroups, group => group.StartsWith(nameof(ImageFromAssetBundle), StringComparison.Ordinal));
    }

    [Fact]
    public void AGuildCallsItsMemberByTheNewNameAtOnce()
    {
        var menus = new GuildsPage().Begin(GuildsPage.Members);
        _world.Wait();
        Assert.Equal(ChangePlayerNameResult.OK, menus.viewCommandExecutor.UpdatePlayerName("Renamed"));
        // No time passes between the command and this line, so the guild data must change within
        // the call and not with a later answer.
        Assert.Equal("Renamed", menus.Player.guildProgression.GetMyGuildMember()!.PlayerName);
        // The profile lies over the list from which it was opened.
        Assert.Contains(Widgets<GuildDetailsMemberElementWidget>(), it => it.GetInChildren<TextLabel>().Any(label => label.Text.Contains("Renamed", StringComparison.Ordinal)));
    }

    /// <summary>It knows its members by what they were called when it began.</summary>
    [Theory, InlineData(GuildWarsPage.War), InlineData(GuildWarsPage.Preparation)]
    public void AWarCallsThePlayerByTheNewNameAtOnce(string state)
    {
        var menus = new GuildWarsPage().Begin(state);
        menus.viewCommandExecutor.UpdatePlayerName("Renamed");
        menus.viewCommandExecutor.UpdatePlayerAvatar(new("avatar", "frameBlue"));
        // The member is looked up by user id and not by name, as the name is the very thing that
        // has changed.
        var member = menus.Player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().State!.GetGuildMember(menus.Player.guildProgression.GetMyGuildMember()!.UserId)!;
        Assert.Equal(("Renamed", "avatar", "frameBlue"), (member.displayName, member.avatarUnitId, member.avatarFrameId));
    }

    [Fact]
    public void AHallThatWasOnlyLookedAtIsLeftAgain()
    {
        var player = _page.Begin(ProfilePage.Halls).Player.playerProgression;
        _world.Wait();
        var before = player.GetSelectedPlayerProfile();
        // Back comes first and must change nothing, which the check at the top of the second pass
        // proves. Use comes last, and its effect is checked behind the loop.
        foreach (var button in (string[])["UI/PlayerProfilePopup_Back", "UI/PlayerProfilePopup_Use"])
        {
            Assert.Equal(before, player.GetSelectedPlayerProfile());
            // The first one is not the one of the beginning.
            Widgets<PlayerProfileAssetWidget>().First().Get<Button>()!.Clicked.Send();
            _world.Wait(0.2f);
            _world.Tap(button);
            // Back has left the editor, so it is opened again for the second pass to find its
            // halls.
            if (button == "UI/PlayerProfilePopup_Back") _world.Tap("UI/PlayerProfilePopup_EditTheme");
        }
        Assert.NotEqual(before.ThemeId, player.GetSelectedPlayerProfile().ThemeId);
    }

    [Fact]
    public void ADecorationWithoutALookIsShownAsUnknown()
    {
        _page.Begin(ProfilePage.Halls);
        foreach (var type in Enum.GetValues<PlayerProfileAssetType>())
        {
            PlayerProfileAssetConfigDto unknown = new() { id = "comet", type = type };
            // This secures the premise for each type: if "comet" ever got a look, the picture of
            // the unknown would rightly be missing below.
            Assert.False(ProfileLooks.Has(unknown));
            var widget = Widgets<PlayerProfileAssetWidget>().First();
            widget.Show(unknown, isSelected: false, isCurrent: false, isLocked: false, isNew: false, _ => { }, null);
            Assert.Contains(widget.GetInChildren<Image>(), it => it.Sprite == KalnVisuals.GeneralUnknownSprite());
        }
    }

    [Fact]
    public void EachPeopleLightsItsHallInItsOwnColour()
    {
        _page.Begin(ProfilePage.Halls);
        _world.Wait();
        // Transparency is evened out to 1, so that two halls with the same colour and different
        // alpha do not pass as different.
        var lights = Widgets<PlayerProfileAssetWidget>().Select(it => it.GetInChildren<Image>().First(image => image.SceneObject.Name == "Shade").Color.WithAlpha(1)).ToList();
        // With one light or none the comparison of distinct colours would hold by itself.
        Assert.True(lights.Count > 5);
        Assert.Equal(lights.Count, lights.Distinct().Count());
    }

    /// <summary>Cards go from page to page, and mostly a tap leads on.</summary>
    [Fact]
    public void AHeroOfTheProfileTellsARestingPointerWhoItIs()
    {
        var tooltips = _page.Begin(ProfilePage.Own).TooltipManager;
        _world.Wait();
        var card = SceneObject.FindAll<HeroWidget>().First(it => it.ActiveAndEnabled);
        card.Get<Explanation>()!.ShowAtRest();
        Assert.True(tooltips.IsAnyTooltipOpen());
        // The same card is loaded again with null as its second argument. The explanation from its
        // earlier use must be gone, or a reused card would keep a tooltip that no longer belongs
        // there.
        card.Load(card.UnitModel, null);
        Assert.Null(card.Get<Explanation>());
    }

    [Fact]
    public void DevelopersUnlockAHallWhereItStands()
    {
        var menus = _page.Begin(ProfilePage.Avatars);
        // Cheat mode is switched on before the editor opens, and the buttons named Unlock are
        // looked for only after that.
        _page.Player.Settings.SetCheatMode(true);
        menus.playerProfile.Get()!.HandleEditThemeAndOrnament();
        _world.Wait();
        var progression = menus.Player.playerProgression;
        // It counts anew at each call, over the assets of all types. One tap must therefore raise
        // the sum by exactly one, wherever the unlocked hall stands in the list.
        int Unlocked() => progression.GetPlayerProfileAssetConfigs().Count(it => progression.IsPlayerProfileAssetUnlocked(it.type, it.id));
        var before = Unlocked();
        Taps.Buttons("Unlock").First().Clicked.Send();
        Assert.Equal(before + 1, Unlocked());
    }

    /// <summary>Before the page is there its hall has no place, and what lies above the name stays black.</summary>
    [Fact]
    public void TheHallIsSeenWhenTheProfileOpens()
    {
        var menus = new SettingsPage().Begin(SettingsPage.Settings);
        // Called for its effect alone, while the settings are still in front. The popup is asked
        // for and time passes before it is shown, which is the order in which the hall could miss
        // its place.
        menus.playerProfile.Get();
        _world.Wait();
        menus.viewCommandExecutor.ShowCurrentPlayerProfilePopup();
        _world.Wait();
        // Single demands that exactly one lens lies within a ProfileHall, and its upper edge has
        // to end between 0.8 and 1.
        Assert.InRange(SceneObject.FindAll<LensInPlace>().Single(it => it.GetInParents<ProfileHall>() != null).Area.Max.Y, 0.8f, 1);
    }

    [Fact]
    public void TheQuestionWhetherTheAccountMayGoIsAskedOnce()
    {
        SettingsPage page = new();
        var commands = page.Begin(SettingsPage.Account).viewCommandExecutor;
        // Without a request there is nothing to ask, so the command answers false and the caller
        // can go on.
        Assert.False(commands.TryShowRightToBeForgottenFlow(() => { }));
        page.Player.Data.qmTerms.rightToBeForgottenShowState = RtbfState.REQUESTED;
        commands.ShowSettings();
        Assert.True(IsUnderWay());
        page.Player.Data.qmTerms.rightToBeForgottenShowState = RtbfState.SHOW_CONFIRMATION;
        var kept = 0;
        Assert.True(commands.TryShowRightToBeForgottenFlow(() => kept++));
        // The event arrives while the question is open, which is when it could be asked a second
        // time.
        GlobalEvents.GameStateUpdatedEveryTime([UserProgressionSaveType.All]);
        _world.Wait();
        _world.Tap("UI/UI_Message_Popup_Button_Okay");
        // One tap on the answer runs the callback once, giving 1, and sets the stored state back
        // to null, so that the question does not come again.
        Assert.Equal((1, null), (kept, page.Player.Data.qmTerms.rightToBeForgottenShowState));
        Assert.False(IsUnderWay());

        static bool IsUnderWay() => SceneObject.FindAll<Localize>().Any(static it => it.ActiveAndEnabled && it.Term == "UI/Settings_DeleteUserButton_WhileProcessingRequest");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void NothingLeadsAwayFromAnAccountThatIsDeleted(bool isGone)
    {
        var menus = new SettingsPage().Begin(SettingsPage.Settings);
        // Developers have a button there that undoes it.
        menus.Settings = new() { AllowCheatMode = true, CheatMode = true };
        // The bar is shown first, so that finding it hidden later is an effect of the deletion
        // screen.
        menus.viewCommandExecutor.ShowResourceBar(hidePlusIcons: false);
        var screen = menus.deleteUser.Get()!;
        // What is waited for lies over other popups, too.
        menus.viewCommandExecutor.ShowLoadingPopupWithTimeout("UI/NotAvailable", 60, () => { });
        if (isGone) screen.ShowForReceivedServerConfirmation();
        else screen.ShowForPendingServerConfirmation();
        _world.Wait();
        Assert.True(menus.resourcesBar.Get()!.IsHidden());
        // The developers' way back is offered once the server has confirmed, not while the
        // confirmation is pending.
        Assert.Equal(isGone, Taps.Buttons("Keep this player").Any());
        PressBack();
        // A message that comes later is the second trial: neither it nor the back button may end
        // up with another popup on top.
        menus.viewCommandExecutor.ShowSimpleMessagePopup("UI/DownloadScreen_Failed");
        _world.Wait();
        PressBack();

        void PressBack()
        {
            ((BackButtonManager)menus.BackButtonManager).HandleOnBackButtonDown();
            _world.Wait();
            // The very same screen object must be on top, not merely another of its kind.
            Assert.Same(screen, menus.PopupOnTop);
        }
    }

    /// <summary>Of all that belong to the list.</summary>
    private void Choose(string? avatar, string frame = AvatarData.DEFAULT_FRAME)
    {
        Widgets<PlayerAvatarWidget>().First(it => it.Avatar.FrameId == frame && (avatar == null || it.Avatar.AvatarId == avatar)).HandleOnPressed();
        // The press has to take effect on the page before the caller taps Use.
        _world.Wait(0.2f);
    }

    /// <summary>
    /// Pooled widgets that are switched off are left out, and so are those without a ScrollRect
    /// above them, such as a picture that stands outside the list.
    /// </summary>
    private static IEnumerable<T> Widgets<T>() where T : PoolableWidget => SceneObject.FindAll<T>().Where(it => it.ActiveAndEnabled && it.GetInParents<ScrollRect>() != null);
}
