/*
 * Builds the page that leads into live matches and starts the choice of heroes. Build lays out the
 * sign, the countdown, the explanations and the button once, while Fill sets the time that is
 * left. The button calls ChooseHeroes, which prepares the match services, connects to the network
 * and then opens the preview popup. All texts and the match itself use the one rule set in Rules.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// The menu is created at the first access and kept for later ones.
    /// </summary>
    public IMenu<LiveMatchesScreen> liveMatches => field ??= Create<LiveMatchesScreen>();
}

/// <summary>The way from the battle tab to live matches, as long as their event runs. Both sides fight with heroes of one rarity, and nothing is at stake.</summary>
[Route(ScreenType.SyncPvpEvent)]
public sealed class LiveMatchesScreen : PageScreen
{
    private const SyncPvpRuleSet Rules = SyncPvpRuleSet.Territories;
    private const float Sign = 420;

    private Countdown _timeLeft = null!;

    private ISyncPvpProgression Matches => Menus.Player.SyncPvpProgression;
    protected override string Title => "UI/SyncPvp_GameModeButton_Title";
    protected internal override IReadOnlyList<ResourceBarContentType> Resources { get; } = [];

    protected override void Build()
    {
        var place = Shape.New<RectTransform>("Sign", "", Head).Size(0, Sign);
        Light("epic/55", place, Align.MiddleCenter, 0, 0, Sign * 2, Sign * 2);
        Thing("trophy", "epic", place, Align.MiddleCenter, 0, 0, Sign);
        Text("LiveEvents/duels_title", "display", Head).Rim(4);
        // The label starts empty, as its text comes from the countdown that Fill starts.
        _timeLeft = Countdown.On(Text("", "body.center", Head).In("gold"));
        var sheet = Stack(Body, 20, "sheet");
        sheet.Padding = new(36, 36, 36, 36);
        Text($"UI/SyncPvp_GameModeButton_EventName_{Rules}", "heading.center", sheet);
        foreach (var term in (ReadOnlySpan<string>)["LiveEvents/duels_description", $"UI/SyncPvp_BPP_RulesetExplanation_long_{Rules}", "UI/SyncPvp_Unranked_Tooltip_Info"])
            Text(term, "body.center", sheet).Wrap = true;
        Act("UI/SyncPvpScreen_Play", "button.primary", sheet, ChooseHeroes, "people").Main().Breathe();
    }

    /// <summary>
    /// The end is the server's time plus the time left: at 12:00 with 90 minutes left it is 13:30.
    /// Without a visible event or an end time it is null. The term depends on the parts that the
    /// countdown gives: "OneValue" for one, "TwoValues" for two. When the time is up, the player is
    /// led to the battle tab.
    /// </summary>
    protected override void Fill() => _timeLeft.Show(
        Matches.TryGetVisibleLiveEvent(out var liveEvent, out _, out _) && liveEvent!.HasEndTime() ? Menus.Player.TimeSource.GetServerTimeUtcAsDateTime() + liveEvent.GetTimeLeft(Menus.Player.TimeSource) : null,
        Menus.Player.TimeSource, (label, first, second) => label.Show($"UI/PvP_Screen_SeasonEndClock_{(second == null ? "One" : "Two")}Value{(second == null ? "" : "s")}_Short", ("TIME", first), ("TIME2", second)),
        () => ViewCommandExecutor.ToBattleTab(true));

    private void ChooseHeroes()
    {
        // The scene and the source of the heroes are set before Connect, so that nothing that
        // follows from the connection finds them unset. Machines of war are filtered out here, as
        // these matches are fought by heroes only.
        var services = LiveMatchServices.Of(Globals.Get());
        (services.MetaScene, services.GetUnits) = (KalnScene.KalnMeta, rarity => Matches.GetAvailableUnits(rarity, unit => !unit.IsMachineOfWar()));
        services.SynchronousNetwork.Connect(services.UserId);
        // Set before the popup opens, so that the way back from a battle is already known when one
        // starts.
        Menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.Battle, KalnNavigation.KALN_BATTLE_SCREEN_SYNC_PVP_EVENT, false);
        ViewCommandExecutor.ShowFakeSyncPvpBattlePreviewPopup("", false, Rules, false, Matches.GetDefaultTurnSeconds(), Matches.GetDefaultTimeBankSeconds(), "");
    }
}
