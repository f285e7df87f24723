/*
 * Shows the survival battle of the running seasonal event: best score, boosts, shields, tokens and
 * the button into the battle. Create builds the parts, and Show fills them anew each time. Show
 * also stores the id of the event, which the handlers and the start button read when they are
 * used, so it has to run before them. Whether a score is new depends on _seen, which all views
 * share, and on _isNews, which belongs to one view and ends when that is disabled.
 */
using System.Runtime.CompilerServices;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The survival battle on the page of a seasonal event: the player's best score, the boosts, and the button into the battle.</summary>
public sealed class SeasonalEventSurvivalModuleView : Behaviour
{
    private const float HeroSize = 190;
    private const string Banner = "UI/Survival_MainScreen_Tooltip_StatBooster_";

    /// <summary>The last best score that each player has seen here, by event. A higher one is marked as new after the battle.</summary>
    private static readonly ConditionalWeakTable<UserProgression, Dictionary<LiveEventId, int>> _seen = [];

    /// <summary>
    /// Create sets this before it calls Build, which already reads the player's progressions
    /// through it.
    /// </summary>
    private MenuSystems _menus = null!;
    private ImageFromAssetBundle _hero = null!;
    private TextLabel _highscore = null!, _boost = null!, _shields = null!;
    private SceneObject _slogan = null!, _sticker = null!, _boostSign = null!, _boostRow = null!, _shieldsRow = null!;
    private LeaderboardPositionWidget _position = null!;
    private LiveEventStaminaTokensWidget _tokens = null!;
    private CostButton _start = null!;
    /// <summary>
    /// Set by each Show that finds a battle. When Show hides the view instead, the former id stays.
    /// </summary>
    private LiveEventId _liveEvent;

    /// <summary>Whether the best score is marked as new. It stays so until the player looks at something else.</summary>
    private bool _isNews;

    private UserProgression Player => _menus.Player;
    private ILiveEventsSurvivalModuleProgression Survival => Player.LiveEventsSurvivalModuleProgression;

    /// <param name="parent">The layout to which the view is added.</param>
    public static SeasonalEventSurvivalModuleView Create(EngineObject parent, MenuSystems? menus)
    {
        var stack = Stack(parent, 16, "line");
        stack.Padding = new(24, 24, 20, 24);
        // The view is put on the layout's own object, so that SetActive in Show hides the whole
        // block with it.
        var it = stack.SceneObject.Add<SeasonalEventSurvivalModuleView>();
        it._menus = menus!;
        it.Build(stack);
        return it;
    }

    /// <summary>Shows the view, or hides it when the event has no survival battle or is over.</summary>
    public void Show()
    {
        var season = Player.SeasonalEventProgression;
        // The checks stop at the first one that fails. Past the return below all of them have
        // held, which is why the id and the config are read there again without a test for null.
        var isThere = season.HasSurvivalModule() && season.GetActiveLiveEvent(out _, out _) && season.GetLiveEventId() is { } running && Survival.GetSurvivalConfig(running) != null;
        SceneObject.SetActive(isThere);
        if (!isThere) return;
        _liveEvent = season.GetLiveEventId()!.Value;
        var (config, highscore) = (Survival.GetSurvivalConfig(_liveEvent)!, Survival.GetHighscore(_liveEvent));
        // The featured hero is preferred; without one, the avatar from the config is shown.
        _hero.Show(NamingConventions.Avatar.PlayerAvatar(config.featuredHeroId ?? AvatarData.CreateUnknown(config.avatarId).AvatarId!));
        _highscore.Text = highscore is { } score ? Numbers.Write(score) : "- ";
        // Makes an empty dictionary for a player who has none yet. The table holds its keys
        // weakly, so the entry does not keep an old player in memory.
        var seen = _seen.GetOrCreateValue(Player);
        // The score at the start of the game is not new.
        var isNew = seen.TryGetValue(_liveEvent, out var last) && highscore > last;
        // The next line stores the score as seen, so a second Show finds nothing new. With 500
        // seen and a score of 700, the first Show sets the mark, the second compares 700 with 700,
        // and only this "or" keeps the sticker.
        _isNews |= isNew;
        // No score is stored as 0, so that a first score of 300 counts as new once the page has
        // been shown without one.
        seen[_liveEvent] = highscore ?? 0;
        _sticker.SetActive(_isNews);
        _slogan.SetActive(!_isNews);
        _position.Show(LeaderboardPositionWidget.UpdateMode.KeepOldValueUntilNewFetched);
        ShowBoosts();
        var shields = Survival.GetReinforcementShieldInfo(_liveEvent)?.Count ?? 0;
        _shieldsRow.SetActive(shields != 0);
        _shields.Text = Numbers.Write(shields);
        _tokens.Show(_liveEvent);
        // Only a clear "no" blocks the button: without a stamina progression the result is null,
        // which is not false. The callback reads the event when it is asked, not now.
        _start.Show(Cost.BattleToken(new SeasonalEventTokenWidgetVisuals(), () => Survival.GetStaminaProgression(_liveEvent)?.CanSpendDefaultAmount() != false));
        // Asks isNew and not _isNews, so the tutorial is tried only by the Show that finds the
        // higher score and not by the later ones.
        if (isNew && config.postBattleTutorialId is { Length: > 0 } tutorial) _menus.TutorialStarter?.TryStartTutorial(tutorial);
    }

    /// <summary>Adds up all boosts. Returns the percentage and the statistics that they raise.</summary>
    internal static (int Percentage, List<ItemStat> Stats) GetBoostInfo(Dictionary<string, List<ISurvivalBoost>> boosts)
    {
        // A missing key gives an empty list, and boosts of other types are left out.
        List<SurvivalBoostStatPct> known = [.. boosts.GetValueOrDefault(ISurvivalBoost.SURVIVAL_BOOST_NAME_STATS)?.OfType<SurvivalBoostStatPct>() ?? []];
        // The percentages are not summed: the first one that is not 0 stands for all, while the
        // stats of every boost are listed. Boosts of 0, 20 and 20 give 20 and three stats; no
        // boosts give 0 and an empty list.
        return (known.Find(boost => boost.GetTotalIncrease() != 0)?.GetTotalIncrease() ?? 0, known.ConvertAll(boost => boost.Stat));
    }

    /// <summary>
    /// Ends the mark, so that the slogan is back at the next Show unless the score has risen again.
    /// </summary>
    protected override void OnDisabled() => _isNews = false;

    private void Build(VerticalLayout stack)
    {
        var top = Row(stack, 24);
        _hero = Shape.New<Image>("Hero", "", top).Size(HeroSize, HeroSize).SceneObject.Add<ImageFromAssetBundle>();
        Shape.New<Image>("Frame", "frame", _hero).Stretch(-3, -3, -3, -3);
        var about = Stack(top, 10).Grow();
        Text("UI/Survival_MainScreen_Title", "title", about);
        _slogan = Text("UI/Survival_Slogan", "caption", about).SceneObject;
        _sticker = Text("UI/Survival_BES_NewHighscore", "heading", about).In("green").SceneObject;
        var facts = Row(about, 12);
        var best = Row(facts, 10, "pill");
        best.Padding = new(14, 18, 6, 6);
        Sign("star", "gold", best, 34);
        _highscore = Text("", "number", best).In("gold");
        best.Explain("UI/Survival_MainScreen_Label_Highscore", "UI/Survival_BestScore_Explanation");
        _position = LeaderboardPositionWidget.Create(facts, Player.SeasonalEventProgression);

        var help = Row(stack, 12);
        var boost = Row(help, 10, "pill.low");
        boost.Padding = new(14, 18, 6, 6);
        _boostSign = Sign("up", "green+20", boost, 34).SceneObject;
        _boost = Text("", "body", boost);
        // The tap gets the handler that can also raise the boost in cheat mode, the other only the
        // explanation.
        boost.Tap(HandleOnStatBoostInfoButtonClicked).TellAtRest(ExplainBoost);
        _boostRow = boost.SceneObject;
        var shields = Row(help, 10, "pill.low");
        shields.Padding = new(14, 18, 6, 6);
        Sign("shield", "cyan", shields, 34);
        _shields = Text("", "number", shields);
        shields.Tell(HandleOnReinforcementShieldClicked);
        _shieldsRow = shields.SceneObject;

        var tokens = StaminaTokensWidget.Create(stack, 860, new SeasonalEventTokenWidgetVisuals());
        // The widget for the event sits on the same object as the plain tokens widget, and is
        // given that one before Init.
        _tokens = tokens.SceneObject.Add<LiveEventStaminaTokensWidget>();
        _tokens.StaminaTokensWidget = tokens;
        _tokens.Init(Player.LiveEventsStaminaProgression, _menus.TooltipManager);
        _start = CostButton.Create("UI/Survival_ToBattle", "button.primary", stack, () => _menus.viewCommandExecutor.ShowSurvivalBattlePreviewPopup(_liveEvent, InitialScreenAfterLoading.SeasonalEvent));
        _start.Breathe(0.012f);
    }

    /// <summary>
    /// Used by Show and again after a cheat has changed the boosts. At 0 percent the sign is hidden
    /// and the text says that no boost is active.
    /// </summary>
    private void ShowBoosts()
    {
        var (percentage, stats) = GetBoostInfo(Survival.GetBoosts(_liveEvent));
        _boostSign.SetActive(percentage != 0);
        if (percentage != 0) _boost.Say(text => KalnLocalization.Survival.StatBoost(text, percentage, stats, forReward: false));
        else _boost.Say(KalnLocalization.Survival.StatBoost_NotActive);
    }

    /// <summary>Explains the boosts. Developers also get a further one.</summary>
    private void HandleOnStatBoostInfoButtonClicked()
    {
        ExplainBoost();
        if (!Player.FeatureUnlocker.IsCheatModeEnabled()) return;
        Survival.CHEAT_ApplyBoost(_liveEvent, ISurvivalBoost.SURVIVAL_BOOST_NAME_STATS, 1);
        ShowBoosts();
    }

    /// <summary>
    /// The stats come from the config and not from the active boosts, so they are listed at 0
    /// percent too. All rows share the one percentage of GetBoostInfo.
    /// </summary>
    private void ExplainBoost()
    {
        var (config, (percentage, _)) = (Survival.GetBoostConfig(_liveEvent), GetBoostInfo(Survival.GetBoosts(_liveEvent)));
        var rows = new DynamicTooltipDefinition().AddTitle(Banner + "Title").AddSeparator().AddDescription(text => text.Show(Banner + "Description", ("AMOUNT", config.PctStepIncrease)));
        foreach (var stat in config.Stats)
            rows.AddDescription(text => text.Show(Banner + "Description_StatIncrease", ("AMOUNT", percentage), ("STAT", KalnLocalization.Stats.StatsNameTerm(stat))));
        _menus.TooltipManager?.ShowDynamicTooltip(_boostRow, ArrowPosition.Down, rows, replaceExistingTooltip: true);
    }

    private void HandleOnReinforcementShieldClicked()
    {
        // The pattern does not match null, so without shield info no tooltip appears. Mind the
        // order: here the count comes first, in the tooltip's parameters the percentage.
        if (Survival.GetReinforcementShieldInfo(_liveEvent) is var (count, percentage))
            _menus.TooltipManager?.ShowDynamicTooltip(_shieldsRow, ArrowPosition.Up, SurvivalTooltips.ReinforcementShieldTooltipDefinition(percentage, count), replaceExistingTooltip: true);
    }
}
