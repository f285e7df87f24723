using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A tier of a track. A defeated tier is shown only as a line.</summary>
/// <param name="Title">A term, like <paramref name="Note"/>.</param>
/// <param name="TeaserHeroId">The hero whose shards the end of the tier still brings.</param>
public sealed record TrackTier(string Title, (string Term, (string, object?)[] Parameters) Note, RoadState State, string? TeaserHeroId, List<TrackBattle> Battles)
{
    /// <summary>The term that a tap on a locked tier shows.</summary>
    public string LockedTerm { get; init; } = TermOf(KalnLocalization.Flyouts.ClearPreviousTreasureBeachTier);

    /// <summary>For developers: makes the first battle of the tier the player's next one.</summary>
    public Action? OnCheatToBattle { get; init; }
}

/// <param name="Health">The health that all attempts together have to break; 0 for battles without damage that lasts.</param>
/// <param name="Rewards">The rewards that come once, each with its wave if the battle has several.</param>
/// <param name="OnCheatToBattle">For developers: makes this the player's next battle, also if it was won before.</param>
public sealed record TrackBattle(
    int Number, (string Term, (string, object?)[] Parameters) Title, (string Term, (string, object?)[] Parameters) Below, RoadState State, int Health, int DamageDealt,
    List<(int? WaveIndex, OneTimeReward Reward)> Rewards, Action OnFight, Action OnCheatToBattle)
{
    /// <summary>Whether the battle has been won and can be won again.</summary>
    public bool IsRepeatable { get; init; }
}

/// <summary>Base class for the page of a mode with a track for each grand alliance. The hardest tier stands first, and the page opens at the battle that can be fought.</summary>
public abstract class ATrackScreen : PageScreen, IOpensAt<TrackPlace>
{
    private const float ListHeight = 1000, AllianceInAir = 0.3f;

    private readonly List<string> _alliances = [];
    private PageStage _stage = null!;
    private UI_Tabs _tracks = null!;
    private StaminaTokensWidget _tokens = null!;
    private Fact _heroes = null!;
    private FeaturedHeroPreviewWidget _featuredHero = null!;
    private RectTransform _list = null!, _scroll = null!;
    private WidgetList<TrackTierWidget> _tiers = null!;
    private WidgetList<TrackBattleWidget> _battles = null!;
    private TrackTierWidget? _open;
    private int _track;
    private bool _hasToScroll;

    protected UserProgression Player => Menus.Player;
    protected int Track => _track;

    protected override string? Title => Name;
    protected internal override IReadOnlyList<ResourceBarContentType> Resources { get; } = [ResourceBarContentType.Gold, ResourceBarContentType.Gems];

    protected abstract string Name { get; }
    protected abstract string Slogan { get; }
    protected abstract string Description { get; }
    protected abstract string Land { get; }
    protected abstract Color Haze { get; }

    /// <summary>The enemy that guards the track.</summary>
    protected abstract string Keeper { get; }
    protected abstract int TrackCount { get; }
    protected abstract int LastSelectedTrack { get; set; }
    protected abstract IAbstractStaminaProgression Tokens { get; }
    protected abstract ATokenWidgetVisuals CreateTokenVisuals();
    protected abstract string GetGrandAllianceId(int track);
    protected abstract List<TrackTier> GetTiers(int track);
    protected abstract void CheatToBattle(int tier, int battle);

    /// <summary>The number of heroes that may fight in the open tier.</summary>
    protected abstract int CountHeroes(int track);

    /// <summary>The smallest number of heroes that can begin a battle.</summary>
    protected abstract int LeastHeroes { get; }
    protected abstract void HandleOnHeroRestrictionTapped(SceneObject anchor);
    protected abstract void SetWhereToFindSourceForNextBattle(WhereToFindSource source);

    /// <summary>The hero whose shards the track can still bring; null without such a hero.</summary>
    protected virtual string? FeaturedHeroId => null;

    /// <summary>The tutorial that starts when the page opens for the first time; null without one.</summary>
    protected virtual string? TutorialId => null;

    /// <summary>Adds what derived pages show above the list.</summary>
    protected virtual void BuildMore(EngineObject parent) { }
    protected virtual void FillMore() { }

    public void OpenAt(TrackPlace place)
    {
        SetWhereToFindSourceForNextBattle(place.Source);
        if (place.TrackIndex is not { } track || track < 0 || track >= TrackCount) return;
        (LastSelectedTrack, _hasToScroll) = (track, true);
    }

    public override void Show()
    {
        _hasToScroll |= IsHidden();
        base.Show();
        if (TutorialId is { Length: > 0 } tutorial && !Player.FeatureUnlocker.HasSeenTutorial(tutorial)) Menus.TutorialStarter?.TryStartTutorial(tutorial);
    }

    protected override PageStage BuildStage()
    {
        _stage = PageStage.Open(Head, Mood.Day, CampaignLand.Ambient);
        var keeper = UnitArt.Look(Keeper) with { IsBoss = true };
        _stage.Bring(Task.WhenAll(PlaceArt.Prepare(Land), UnitArt.Prepare([keeper], isLarge: true)), () =>
        {
            var land = PlaceArt.Country(Land, [((0, -1), (0, 2), true), ((0, 2), (0, 10), true)], 9);
            land.Transform.SetParent(_stage.Transform, false);
            CampaignLand.Stand(UnitArt.LargeModel(keeper), land, new(2.2f, 0, 3.4f), 2.2f, 200);
        });
        return _stage;
    }

    protected override void Build()
    {
        var words = At(Stack(Head, 4), Align.LowerLeft, 0, 24, 620, 0);
        words.SceneObject.Add<FitContent>().Height = true;
        var name = Text(KalnLocalization.Units.UnitShortNameTerm(Keeper), "display", words).Rim(5);
        (name.Wrap, name.Alignment) = (true, Align.MiddleLeft);
        Text(Slogan, "body", words).Rim().In("gold+30");
        words.ExpandWidth = false;
        _featuredHero = FeaturedHeroPreviewWidget.Create(this, words);
        _featuredHero.IsOneOfMany = true;
        BuildInfo(() => TooltipManager.ShowTitleDescription(InfoButton, ArrowPosition.Down, (title, text) =>
        {
            title.Show(Name);
            text.Show(Description);
        }));

        var ground = Shape.New<Image>("Ground", "sheet", Body).Stretch(-PageLayout.Edge - 12, -PageLayout.Edge - 12, -PageLayout.Edge - 12, -16);
        (ground.SceneObject.Add<LayoutElement>().Ignore, ground.RaycastTarget) = (true, true);
        for (var track = 0; track < TrackCount; track++) _alliances.Add(KalnLocalization.Units.GrandAllianceNameTerm(GetGrandAllianceId(track)));
        _tracks = UI_Tabs.Create(Body, HandleOnTrackTabTapped, [.. _alliances]);
        for (var track = 0; track < TrackCount; track++)
        {
            var (place, alliance) = (track, GetGrandAllianceId(track));
            _tracks.Explain(place, rows => rows.AddTitle(_alliances[place]).AddSeparator()
                .AddDescription(text => KalnLocalization.Tooltips.Alliance(text, alliance, Player.UnitProgression.GetFactionsFromGrandAlliance(alliance))).AddOwnHeroes(Player.UnitProgression, null, alliance));
        }
        BuildMore(Body);
        var facts = Row(Body, 16);
        _tokens = StaminaTokensWidget.Create(facts, 640, CreateTokenVisuals());
        _tokens.Init(Tokens, TooltipManager);
        _heroes = Fact.Create("people", "text", facts, HandleOnHeroRestrictionTapped);
        _list = Scroll(Body, leastWidth: 900, spacing: 12).RectTransform;
        _scroll = (RectTransform)_list.Parent!;
        _scroll.Get<ScrollRect>()!.HintAtMoreAbove();
        (_tiers, _battles) = (new(this, _list), new(this, _list));
    }

    protected override void Fill()
    {
        _track = Math.Clamp(LastSelectedTrack, 0, Math.Max(0, TrackCount - 1));
        _tracks.SetActiveTab(_track);
        ShowAir();
        _featuredHero.ShowUnit(FeaturedHeroId);
        FillMore();
        _tokens.Show();
        var heroes = CountHeroes(_track);
        _heroes.SayHeroes(heroes, LeastHeroes);
        _open = null;
        foreach (var tier in Enumerable.Reverse(GetTiers(_track)))
        {
            var head = _tiers.Add();
            head.Show(tier);
            if (tier.State == RoadState.Ready) _open = head;
            if (tier.State == RoadState.Ready)
                foreach (var battle in Enumerable.Reverse(tier.Battles)) _battles.Add().Show(battle, Cost.BattleToken(CreateTokenVisuals(), Tokens.CanSpendDefaultAmount), () => Tokens.CanSpendDefaultAmount() && heroes >= LeastHeroes);
        }
        // A track that is won has no next battle, so heroes and tokens do not matter.
        foreach (var fact in (ReadOnlySpan<Component>)[_heroes, _tokens]) fact.SceneObject.SetActive(_open != null);
    }

    protected override void OnLateFrame()
    {
        // In a narrow window the landscape takes the upper part; in a wide one it is beside the list, which gets the full height.
        var height = (PageLayout.IsWide ? RectTransform.Rect.Height - PageLayout.Above - 3 * PageLayout.Edge : ListHeight) - HeightAboveList;
        if (_scroll.Get<LayoutElement>()?.PreferredHeight != height) _scroll.Size(0, height);
        else if (_hasToScroll)
        {
            // Harder tiers stand above the open one, so the list has to scroll down to it.
            _hasToScroll = false;
            ScrollToOpen();
        }
        base.OnLateFrame();
        if (!PageLayout.IsWide) _stage.Look(new(0, 9, -13), new(0.4f, 2.2f, 6), 24, 1.5f);
        else _stage.Look(new(0, 9, -14), new(1.6f, 2.6f, 6), 30, 0.95f);
    }

    /// <summary>Tints the air in the colour of the track's grand alliance.</summary>
    private void ShowAir()
    {
        var air = Haze.Mix(Theme.Color(KalnVisuals.GrandAllianceColor(GetGrandAllianceId(_track))), AllianceInAir);
        _stage.Light(Mood.Day with { Haze = new(air.R, air.G, air.B) }, CampaignLand.Ambient);
        _stage.Camera.Background = air;
    }

    /// <summary>The height of the tabs, the tokens and the additions of derived pages.</summary>
    protected virtual float HeightAboveList => 190;

    protected static bool IsShardOf(PossibleReward reward, string? hero) => hero != null && reward.Reward is { } it && it.IsResourceReward(ResourceCategory.Shards) && it.Id == hero;

    /// <summary>For developers: makes this battle the player's next one.</summary>
    protected Action OnCheatToBattle(int tier, int battle = 0) => () =>
    {
        CheatToBattle(tier, battle);
        Menus.Refresh();
    };

    public void HandleOnTrackTabTapped(int track)
    {
        if (track == LastSelectedTrack) return;
        (LastSelectedTrack, _hasToScroll) = (track, true);
        // The player taps the battle here, so no "where to find" list has led to it.
        SetWhereToFindSourceForNextBattle(WhereToFindSource.DidNotComeFromWhereToFind);
        Refresh();
        ScrollToOpen();
    }

    private void ScrollToOpen()
    {
        if (_open != null) _scroll.Get<ScrollRect>()!.ScrollVerticallyTo(_open.RectTransform, ShadeHeight);
    }
}

/// <summary>The heading of a tier.</summary>
public sealed class TrackTierWidget : PoolableWidget
{
    private TextLabel _title = null!, _note = null!;
    private Image _sign = null!, _hero = null!;
    private SceneObject _plate = null!;
    private string? _heroId;
    private static readonly Edges _inside = new(18, 24, 8, 8);
    private TrackTier _tier = null!;

    internal bool HasHero => _hero.SceneObject.ActiveSelf;

    public void Show(TrackTier tier)
    {
        (_tier, _heroId) = (tier, tier.TeaserHeroId is { Length: > 0 } hero ? hero : null);
        var isOpen = tier.State == RoadState.Ready;
        // The battles of an open tier follow below its heading, and only they can be tapped.
        this.Style("line.off");
        Get<Image>()!.Enabled = !isOpen;
        // The style brings its own padding, which is replaced here.
        var row = Get<HorizontalLayout>()!;
        (row.Padding, row.Spacing) = (_inside, 24);
        _plate.SetActive(!isOpen);
        _sign.Sprite = Theme.Icon(tier.State == RoadState.Done ? "check" : "lock");
        _title.Say(tier.Title).In(isOpen ? "text" : "muted");
        _note.Say(tier.Note.Term, tier.Note.Parameters).In(isOpen ? "text" : "muted");
        _hero.SceneObject.SetActive(_heroId != null && tier.State != RoadState.Done);
        if (_heroId != null) _hero.Sprite = RewardWidget.PictureOf(_heroId);
    }

    protected override void Build()
    {
        this.AsRow(24, "line.off");
        var plate = Panel("plate.dark", this, Align.MiddleLeft, 0, 0, 66, 58).Flow();
        _plate = plate.SceneObject;
        _sign = Sign("lock", "text", plate, Align.MiddleCenter, 0, 0, 36);
        _title = Text("", "heading", this).Grow();
        _note = Text("", "caption", this);
        _hero = Picture(null, this, Align.MiddleRight, 0, 0, 72, 72).Flow().Tell(() =>
        {
            if (_heroId is not { } hero) return;
            TooltipManager?.ShowDynamicTooltip(_hero.SceneObject, ArrowPosition.Up, new DynamicTooltipDefinition().AddTitle(KalnLocalization.Units.UnitShortNameTerm(hero)).AddSeparator()
                .AddInfo(rarity => KalnLocalization.Units.ColouredRarityName(rarity, Player.UnitProgression.GetUnit(hero).GetRarity())).AddDescription(text => KalnLocalization.Units.UnitDescription(text, hero)).AddSeparator()
                .AddInfo(text => text.Show("UI/Tracks_TeaserHero")), replaceExistingTooltip: true);
        });
        this.Tap(() =>
        {
            if (_tier.State is RoadState.Locked or RoadState.Ahead || _tier.State == RoadState.Done && CanCheat) TellThatItIsClosed(_tier.LockedTerm, _tier.OnCheatToBattle);
        });
    }
}

/// <summary>A battle of the open tier. The next battle is gold and has the button.</summary>
public sealed class TrackBattleWidget : PoolableWidget
{
    private const float RewardSize = 84, ArrowSize = 24;

    private Image _plate = null!, _sign = null!;
    private TextLabel _number = null!, _title = null!, _below = null!;
    private RectProgressBar _health = null!;
    private WidgetList<RewardWidget> _rewards = null!;
    private WidgetList<RewardArrowWidget> _arrows = null!;
    private HorizontalLayout _rewardRow = null!;
    private CostButton _fight = null!;
    private TrackBattle _battle = null!;

    /// <param name="isReady">Whether the battle can start. Otherwise the button is grey, and the preview tells which heroes are missing or when the next token comes.</param>
    public void Show(TrackBattle battle, Cost token, Func<bool> isReady)
    {
        _battle = battle;
        var (isNow, isDone) = (battle.State == RoadState.Ready, battle.State == RoadState.Done);
        Get<Button>()!.Interactable = !isDone || CanCheat;
        this.Style(isNow ? "line.gold" : isDone ? "line" : "line.off");
        _plate.Style(isNow ? "plate.next" : isDone ? "plate.won" : "plate.dark");
        _sign.SceneObject.SetActive(!isNow || battle.IsRepeatable);
        (_sign.Sprite, _sign.Color) = (Theme.Icon(isNow ? "again" : isDone ? "check" : "lock"), Theme.Color(isNow ? "goldText" : isDone ? "white" : "muted"));
        _number.SceneObject.SetActive(isNow && !battle.IsRepeatable);
        _number.Text = Numbers.Write(battle.Number);
        _number.In("goldText");
        _title.Say(battle.Title.Term, battle.Title.Parameters).In(isNow || isDone ? "text" : "muted");
        _below.Say(isDone && battle.Health > 0 ? "UI/Tracks_Cleared" : battle.Below.Term, battle.Below.Parameters).In(isNow ? "gold+30" : "muted");
        _health.SceneObject.SetActive(isNow && battle.Health > 0);
        if (battle.Health > 0)
        {
            _health.Init(battle.Health, updateText: true);
            _health.ImmediatelySetValue(battle.Health - battle.DamageDealt);
        }
        _rewardRow.Padding = new(0, 0, isNow && battle.Rewards.Exists(it => it.WaveIndex != null) ? RewardWidget.AboveForNote : 0, 0);
        var isFirst = true;
        // Locked battles show their rewards too, as a reason to win those before them.
        if (isNow || battle.Health > 0 && !isDone)
            foreach (var some in battle.Rewards.GroupBy(it => (it.WaveIndex, it.Reward.IsAlreadyCollected)))
                foreach (var reward in some.Select(it => it.Reward.Reward).Sum())
                {
                    // An arrow stands between the rewards of two waves.
                    if (!isFirst && some.Key.WaveIndex != null) _arrows.Add();
                    isFirst = false;
                    var tile = _rewards.Add();
                    tile.Show(reward, new() { ShowGreyedOut = some.Key.IsAlreadyCollected, ShowCheckmark = some.Key.IsAlreadyCollected });
                    if (some.Key.WaveIndex is { } wave) tile.ShowNote(text => KalnLocalization.Waves.WaveTitle(text, wave));
                }
        _fight.SceneObject.SetActive(isNow);
        _fight.Show(token);
        _fight.ShowReady(isReady);
    }

    protected override void Build()
    {
        this.AsRow(20, "line");
        _plate = Panel("plate.dark", this, Align.MiddleLeft, 0, 0, 100, 88).Flow();
        _sign = Sign("lock", "muted", _plate, Align.MiddleCenter, 0, 0, 44);
        _number = Text("", "title.center", _plate, Align.MiddleCenter, 0, 2, 90, 66, Align.MiddleCenter);
        var middle = Stack(this, 6).Grow();
        _title = Text("", "heading", middle);
        _below = Text("", "caption", middle);
        _health = Progress(middle, "bar.fill.enemy", 38).NameAtRest("UI/TreasureBeach_Health", TermOf(KalnLocalization.Tooltips.TreasureBeach_Tooltip_BattlePreview));
        _rewards = new(this, _rewardRow = Row(middle, 8), RewardSize, RewardSize);
        _arrows = new(this, _rewardRow, ArrowSize, RewardSize);
        _fight = CostButton.Create("UI/BattlePreviewPopup_Battle", "button.primary", this, () => _battle.OnFight(), width: 250, height: 120);
        _fight.SceneObject.Add<AfterGifts>();
        this.Tap(() =>
        {
            if (_battle.State == RoadState.Ready) _battle.OnFight();
            else TellThatItIsClosed(TermOf(KalnLocalization.Flyouts.ClearPreviousTreasureBeachEncounter), _battle.OnCheatToBattle);
        });
    }
}

/// <summary>An arrow from the reward of one wave to that of the next.</summary>
public sealed class RewardArrowWidget : PoolableWidget
{
    protected override void Build() => Sign("right", "gold", this, Align.MiddleCenter, 0, 0, RectTransform.SizeDelta.X);
}
