using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The button of a battle on the map of a campaign event. Besides the stars it shows the medal and the quick victory that were won.</summary>
public sealed class CampaignEventCampaignMapLevelButton : Behaviour
{
    private const string Missing = "panelHigh+10", OutOfTokens = "muted";
    private const float NameWidth = 380, AboveBoss = 300;

    private static readonly string[] _medals = ["enemy+20", "white", "gold", "cyan"];

    private LevelButton _button = null!;
    private Image _medal = null!, _lightning = null!, _challenge = null!, _rarity = null!;
    private TextLabel _bossName = null!;
    private CampaignEventBattleData _battle = null!;
    private bool _isOutOfBattleTokens;

    public static CampaignEventCampaignMapLevelButton Create(EngineObject parent, UserProgression player, Action<CampaignEventBattleData> onTap)
    {
        CampaignEventCampaignMapLevelButton it = null!;
        var button = LevelButton.Create(parent, player, _ => onTap(it._battle));
        it = button.SceneObject.Add<CampaignEventCampaignMapLevelButton>();
        it._button = button;
        it._medal = Sign("medal", "gold", button.TooltipAnchor, Align.UpperLeft, -16, 14, 46);
        it._lightning = Sign("energy", "gold", button.TooltipAnchor, Align.MiddleRight, 22, -4, 42);
        it._bossName = Text("", "title", button.TooltipAnchor, Align.MiddleLeft, 0, 0, NameWidth, 70).Rim(5);
        it._challenge = Parts.Picture(SoftArt.Get("skull"), button.TooltipAnchor, Align.MiddleCenter, 0, 3, 66, 66);
        it._rarity = Shape.New<Image>("Rarity", "plate.pale", button).Stretch(-9, -9, -9, -9);
        (it._rarity.RaycastTarget, it._rarity.Transform.SiblingIndex) = (false, 1);
        return it;
    }

    /// <param name="isAbove">Whether the name stands above the boss instead of beside him, where the other battles lie.</param>
    public void PlaceBossName(bool isAbove)
    {
        At(_bossName, isAbove ? Align.MiddleCenter : Align.MiddleLeft, isAbove ? 0 : -NameWidth - 16, isAbove ? AboveBoss : 0, NameWidth, 70);
        _bossName.Alignment = isAbove ? Align.MiddleCenter : Align.MiddleRight;
    }

    /// <param name="boss">The boss of the battle; null for none.</param>
    /// <param name="before">The state before the last battle, whose improvements are still to be animated; null for none.</param>
    public void Show(
        CampaignEventBattleData battle, IUnitModel? boss, bool isUnlocked, bool isCurrent, PossibleReward? chanceReward, bool isOutOfBattleTokens,
        ShowCampaignEventCampaignViewCommand.BeforeBattleData? before)
    {
        _bossName.SceneObject.SetActive(boss != null);
        if (boss != null) _bossName.Say(KalnLocalization.Units.UnitShortNameTerm(boss.Id));
        (_battle, _isOutOfBattleTokens) = (battle, isOutOfBattleTokens);
        var (stars, isChallenge) = (before?.Stars ?? battle.State.Stars, battle.Config.CampaignBattleType == CampaignBattleType.challenge);
        var state = !isUnlocked ? LevelButton.State.Locked : isCurrent ? LevelButton.State.Current : stars < 1 ? LevelButton.State.Active : LevelButton.State.Done;
        // A challenge has an icon instead of a number.
        (_button.Number, _button.ShowsMissingStars) = (isChallenge ? "" : battle.Config.Number, isUnlocked);
        _button.Show(battle.Config.Location.NodeIndex, state, Kind, isUnlocked ? stars : 0, isLocked: false,
            battle.Config.CampaignBattleType == CampaignBattleType.boss ? default : chanceReward ?? default, isOutOfBattleTokens);
        _rarity.Color = Theme.Color($"{battle.Config.Rarity}".ToLowerInvariant());
        // A quick victory that was not won yet is shown in a dark colour.
        _lightning.SceneObject.SetActive(battle.Config.LightningVictory > 0);
        ShowMedal(before == null ? battle.State.Medal : before.Medal);
        ShowLightning(before?.LightningVictoryAchieved ?? battle.State.LightningVictoryAchieved);
        _challenge.SceneObject.SetActive(isChallenge);
        ColorChallenge(state, isOutOfBattleTokens);
    }

    /// <summary>Animates the improvements of the last battle one after the other.</summary>
    /// <returns>The duration in seconds.</returns>
    public float ShowBattleImprovedAnimation(ShowCampaignEventCampaignViewCommand.BeforeBattleData before)
    {
        var (now, seconds) = (_battle.State, 0f);
        // The first victory always brings a star too, so a medal alone only counts if it is better than an earlier one.
        if (now.Stars <= before.Stars && now.LightningVictoryAchieved == before.LightningVictoryAchieved && !(now.Medal > before.Medal)) return 0;
        if (now.Stars > before.Stars)
        {
            _button.ShowStarSequence(before.Stars, now.Stars, before: 0);
            seconds = LevelButton.GetSecondsOfStars(now.Stars - before.Stars, before: 0);
        }
        if (now.LightningVictoryAchieved && !before.LightningVictoryAchieved)
        {
            ShowLightning(true);
            _lightning.Pop(seconds, 3);
            seconds += Motion.Slow;
        }
        if (now.Medal is { } medal && !(before.Medal >= medal))
        {
            ShowMedal(medal);
            _medal.Pop(seconds, 3);
            seconds += Motion.Slow;
        }
        return seconds;
    }

    /// <summary>Shows the battle as won, so that only the battles after it are marked as the next ones.</summary>
    public void ShowAsDone()
    {
        if (_battle.State.Stars < 1) return;
        _button.UpdateButtonState(LevelButton.State.Done, Kind, _battle.State.Stars, _isOutOfBattleTokens);
        ColorChallenge(LevelButton.State.Done, _isOutOfBattleTokens);
    }

    public void ShowUnlockSequence()
    {
        _button.ShowsMissingStars = true;
        _button.ShowUnlockSequence(Kind);
        ColorChallenge(LevelButton.State.CurrentJustUnlocked, isOutOfBattleTokens: false);
    }

    /// <summary>A challenge's icon has the colour that the number would have.</summary>
    private void ColorChallenge(LevelButton.State state, bool isOutOfBattleTokens) =>
        _challenge.Color = Theme.Color(state == LevelButton.State.Locked ? "enemy+20" : isOutOfBattleTokens ? "muted" : state == LevelButton.State.Done ? "text" : "goldText");

    private LevelButton.Kind Kind => _battle.Config.CampaignBattleType == CampaignBattleType.boss ? LevelButton.Kind.Boss : LevelButton.Kind.Plain;

    private void ShowMedal(Medal? medal)
    {
        var own = medal is { } it && !_isOutOfBattleTokens ? KalnVisuals.MedalSprite(it) : null;
        (_medal.Sprite, _medal.Color) = own != null ? (own, Color.White) : (Theme.Icon("medal"), Theme.Color(medal is not { } won ? Missing : _isOutOfBattleTokens ? OutOfTokens : _medals[(int)won]));
    }
    private void ShowLightning(bool isWon) => _lightning.Color = Theme.Color(!isWon ? Missing : _isOutOfBattleTokens ? OutOfTokens : "gold");
}

/// <summary>The map of an event's campaign: a landscape with a road to the boss and challenges beside it.</summary>
public sealed class CampaignEventCampaignMap : Behaviour
{
    private const float NodeSize = 2.5f, CurrentSize = 3.2f, LabelSize = 3.6f;
    private const int FirstRow = -1, LastRow = 11;

    private readonly Dictionary<string, CampaignEventCampaignMapLevelButton> _buttons = [];
    private readonly List<CampaignEventCampaignMapLevelButton> _all = [];
    private PageStage _stage = null!;
    private UserProgression _player = null!;
    private Action<CampaignEventBattleData> _onBattleTapped = null!;
    private SceneObject? _land;
    private (string Campaign, int Open, string? Current, bool IsNear, bool IsWide) _shown;
    private List<(CampaignEventBattleData Battle, (int Column, int Row) Stop, (int Column, int Row)? From)> _stops = [];
    private readonly List<(RectTransform Place, TextLabel Words)> _rarities = [];
    private List<(UnitRarity Rarity, (int Column, int Row) Stop)> _stretches = [];
    private string _heroId = "", _campaignId = "";
    private string? _current;
    private readonly HashSet<string?> _open = [];
    private bool _isNear;

    /// <summary>Covers the map while it changes to another landscape.</summary>
    private Image _veil = null!;
    private Tween? _change;

    public static CampaignEventCampaignMap Create(EngineObject screen, PageStage stage, UserProgression player, Action<CampaignEventBattleData> onBattleTapped)
    {
        var it = Shape.New<RectTransform>("Map", "", screen).Stretch().SceneObject.Add<CampaignEventCampaignMap>();
        (it._stage, it._player, it._onBattleTapped, it.Transform.SiblingIndex) = (stage, player, onBattleTapped, 0);
        it._veil = Shape.New<Image>("Veil", "", it).Stretch();
        (it._veil.Sprite, it._veil.KeepAspect, it._veil.Color, it._veil.RaycastTarget) = (Sprite.White, false, default, false);
        it._veil.SceneObject.SetActive(false);
        return it;
    }

    /// <summary>Null for a battle that is not on the map.</summary>
    public CampaignEventCampaignMapLevelButton? GetButton(string? battleId) => battleId == null ? null : _buttons.GetValueOrDefault(battleId);

    public void ShowUnlockAnimation(List<CampaignEventBattleData> battlesUnlocked)
    {
        foreach (var battle in battlesUnlocked) GetButton(battle.Config.BattleId)?.ShowUnlockSequence();
    }

    /// <param name="eventCampaignId">The campaign; null for the chosen one.</param>
    /// <param name="heroId">The hero that stands at the next battle.</param>
    /// <param name="before">The state before the last battle, whose changes are still to be animated; null for none.</param>
    /// <param name="isNear">Whether only the boss at the end of the road is shown, from close by.</param>
    public void Show(
        ICampaignEventProgression campaignEvent, CampaignEventDifficultyMode mode, string? eventCampaignId, string heroId, ShowCampaignEventCampaignViewCommand.BeforeBattleData? before, bool isNear)
    {
        var battles = campaignEvent.GetBattles(mode, eventCampaignId);
        var justOpened = before == null ? [] : ShowCampaignEventCampaignViewCommand.GetBattlesUnlocked(before, battles).ConvertAll(it => it.Config.BattleId);
        (_heroId, _isNear, _campaignId, _stops) = (heroId, isNear, campaignEvent.GetCampaignId(mode, eventCampaignId), Lay([.. battles.Values]));
        bool IsUnlocked(CampaignEventBattleData battle) => battle.State.IsUnlocked && !justOpened.Contains(battle.Config.BattleId);
        _current = before?.Config.BattleId ?? FindNext(battles.Values.Where(IsUnlocked))?.Config.BattleId;
        _buttons.Clear();
        while (_all.Count < _stops.Count) _all.Add(CampaignEventCampaignMapLevelButton.Create(this, _player, battle => _onBattleTapped(battle)));
        for (var i = 0; i < _all.Count; i++)
        {
            _all[i].SceneObject.SetActive(!isNear && i < _stops.Count);
            if (i >= _stops.Count) continue;
            var battle = _stops[i].Battle;
            var id = battle.Config.BattleId!;
            _buttons[id] = _all[i];
            var wasFought = before?.Config.BattleId == id;
            _all[i].Show(
                battle, campaignEvent.GetBoss(battle.Config), IsUnlocked(battle), id == _current && (wasFought ? before!.Stars : battle.State.Stars) < 1, campaignEvent.GetChanceRewardForLocation(battle.Config.Location, eventCampaignId),
                campaignEvent.GetCampaignTokenProgression(battle.Config.Location)?.CanSpendDefaultAmount() == false, wasFought ? before : null);
        }
        _open.Clear();
        _open.UnionWith(battles.Values.Where(IsUnlocked).Select(it => it.Config.BattleId));
        ShowRarities();
        if (isNear && _land != null && _shown.IsNear && _shown.Campaign != _campaignId) ChangeLand();
        else BuildLand();
        Place();
    }

    /// <summary>Marks where a section begins in which heroes are capped at another rarity.</summary>
    private void ShowRarities()
    {
        var road = _stops.FindAll(it => it.Battle.Config.CampaignBattleType != CampaignBattleType.challenge);
        _stretches = _isNear ? [] : [.. road.Where((it, i) => i == 0 || road[i - 1].Battle.Config.Rarity != it.Battle.Config.Rarity).Select(it => (it.Battle.Config.Rarity, it.Stop))];
        while (_rarities.Count < _stretches.Count)
        {
            var (index, pill) = (_rarities.Count, Pieces.At(Row(this, 0, "pill"), Align.LowerLeft, 0, 0, 0, 0));
            (pill.Padding, pill.RectTransform.Pivot, pill.Transform.SiblingIndex) = (new(14, 14, 4, 4), new(0.5f), 0);
            var size = pill.SceneObject.Add<FitContent>();
            (size.Width, size.Height) = (true, true);
            pill.Explain((title, text) =>
            {
                title.Show(KalnLocalization.Units.ColouredRarityNameTerm(_stretches[index].Rarity));
                KalnLocalization.CampaignEvent.RarityLabelTooltipDescription(text, _stretches[index].Rarity);
            });
            _rarities.Add((pill.RectTransform, Text("", "body", pill)));
        }
        foreach (var (i, (place, words)) in _rarities.Index())
        {
            place.SceneObject.SetActive(i < _stretches.Count);
            if (i < _stretches.Count) words.Say(KalnLocalization.Units.ColouredRarityNameTerm(_stretches[i].Rarity));
        }
    }

    /// <summary>The first battle that was not won yet. Challenges are left out.</summary>
    public static CampaignEventBattleData? FindNext(IEnumerable<CampaignEventBattleData> unlocked) =>
        unlocked.FirstOrDefault(it => it.State.Stars < 1 && it.Config.CampaignBattleType != CampaignBattleType.challenge);

    /// <summary>Places the battles: the road winds up to the boss, and each challenge lies beside the battle that unlocks it.</summary>
    private static List<(CampaignEventBattleData, (int, int), (int, int)?)> Lay(List<CampaignEventBattleData> battles)
    {
        List<(CampaignEventBattleData Battle, (int Column, int Row) Stop, (int, int)? From)> stops = [];
        var (onRoad, last) = (0, battles.Count(it => it.Config.CampaignBattleType != CampaignBattleType.challenge) - 1);
        (int, int)? before = null;
        foreach (var battle in battles)
        {
            if (battle.Config.CampaignBattleType == CampaignBattleType.challenge && battle.Config.UnlockCriteria is [var opener, ..]
                && stops.Find(it => it.Battle.Config.Location.NodeIndex == opener.BattleIndex) is { Battle: not null } beside)
            {
                stops.Add((battle, (beside.Stop.Column < 0 ? -2 : 2, beside.Stop.Row + 2), beside.Stop));
                continue;
            }
            var row = FirstRow + (int)MathF.Round((LastRow - FirstRow) * onRoad / MathF.Max(1, last));
            var stop = (onRoad == last ? 0 : onRoad % 2 == 0 ? -1 : 1, row);
            stops.Add((battle, stop, before));
            before = stop;
            onRoad++;
        }
        return stops;
    }

    /// <summary>Fades to another landscape, so that the player sees that the campaign has changed.</summary>
    private void ChangeLand()
    {
        _change?.Destroy();
        _veil.SceneObject.SetActive(true);
        _veil.Color = _stage.Camera.Background.WithAlpha(_veil.Color.A);
        _change = Fade(1, Motion.Fast).OnDone(() =>
        {
            BuildLand();
            _change = Fade(0, Motion.Usual).OnDone(() => _veil.SceneObject.SetActive(false));
        });

        Tween Fade(float alpha, float seconds) => Tween.To(_veil, () => _veil.Color, color => _veil.Color = color, _stage.Camera.Background.WithAlpha(alpha), seconds);
    }

    private void BuildLand()
    {
        if (_stops.Count == 0) return;
        var key = (_campaignId, _open.Count, _current, _isNear, PageLayout.IsWide);
        if (_land != null && key == _shown) return;
        if (_land != null) EngineObject.Destroy(_land);
        _shown = key;
        var theme = ContentUniverse.GetTheme(_stops[0].Battle.Config.BoardId).ToString();
        _land = PlaceArt.Country(theme, _stops.Where(it => it.From != null).Select(it => (it.From!.Value, it.Stop, _open.Contains(it.Battle.Config.BattleId))), _campaignId.Length);
        _land.Transform.SetParent(_stage.Transform, false);
        _stage.Camera.Background = CampaignLand.GetHaze(theme);
        // In a narrow window the road leads away from the camera, in a wide one from left to right. In the close view of a wide window the boss stands beside the texts.
        var (end, aside) = (At(_stops[^1].Stop), PageLayout.IsWide ? 5.5f : 0);
        if (_isNear) _stage.Look(end + new Vector3(aside, 8, -17), end + new Vector3(aside, 3.6f, 0), PageLayout.IsWide ? 40 : 34, 1.2f);
        else if (PageLayout.IsWide) _stage.Look(new(42, 32, 17), new(3.6f, 0, 18), 39, 0.95f);
        else _stage.Look(new(0, 37, -30), new(0, 0, 19), 43, 0.95f);
        for (var i = 0; i < _stops.Count; i++) _all[i].PlaceBossName(isAbove: PageLayout.IsWide && i == _stops.Count - 1);
        var turn = PageLayout.IsWide && !_isNear ? -90 : 0;
        foreach (var (i, (battle, stop, _)) in _stops.Index())
            if (battle.Config.BossId is { } boss) CampaignLand.Stand(UnitArt.Model(UnitArt.Look(boss) with { IsBoss = true }), _land, At(stop), i == _stops.Count - 1 ? 2.2f : 1.5f, 180 + turn);
        if (_stops.Find(it => it.Battle.Config.BattleId == _current) is { Battle: not null } current) CampaignLand.Stand(UnitArt.Model(UnitArt.Look(_heroId)), _land, At(current.Stop), 1.25f, 200 + turn);
    }

    private static Vector3 At((int Column, int Row) stop) => PlaceArt.At(stop.Column, stop.Row);

    protected override void OnLateFrame()
    {
        // The figures face another direction in a window of another shape.
        if (_land != null && _shown.IsWide != PageLayout.IsWide) BuildLand();
        Place();
    }

    private void Place()
    {
        var (near, aside) = PageLayout.IsWide ? (Vector3.UnitX, Vector3.UnitZ) : (-Vector3.UnitZ, Vector3.UnitX);
        for (var i = 0; i < _stretches.Count; i++) MapButton.Lay(_rarities[i].Place, RectTransform, _stage.Camera, At(_stretches[i].Stop) + aside * 5, LabelSize);
        for (var i = 0; i < _stops.Count; i++)
        {
            var (isCurrent, isLast) = (_stops[i].Battle.Config.BattleId == _current, i == _stops.Count - 1);
            // The button is moved towards the camera, so that it does not cover the figure.
            MapButton.Lay(_all[i].RectTransform, RectTransform, _stage.Camera, At(_stops[i].Stop) + near * (isCurrent ? 2.1f : isLast ? 2.6f : _stops[i].Battle.Config.BossId != null ? 1.8f : 0.2f), isCurrent || isLast ? CurrentSize : NodeSize);
        }
    }
}
