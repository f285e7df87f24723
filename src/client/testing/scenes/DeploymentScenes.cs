/*
 * Holds three scenes around the heroes of a battle: placing them before it, drafting replacements
 * during it and showing their experience after it. Each scene creates its screen or portraits in
 * Show, feeds them made-up units and numbers, and then plays the part of the game by answering
 * callbacks. In the deployment scene the interface decides who may be placed, and the scene
 * mirrors that on its buttons. The drafting scene keeps its own lists of fallen and remaining
 * heroes, and the portrait scene chains its animations through their callbacks.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;
using Options = KalnClient.GameModeSpecificUnitDeploymentHudOptions;

namespace KalnClient;

/// <summary>Shows the deployment of units, with buttons in place of the board's starting places.</summary>
internal sealed class UnitDeploymentScene : BaseTest, IDeploymentHudCallbacks
{
    private const int EnemyPower = 160, PowerOfEach = 40, LeastUnits = 3, MostUnits = 4, Places = 5, MostOffered = 20;

    /// <summary>
    /// Maps a place's index to the unit standing there; an empty place has no entry. It has to
    /// change together with the text of the button at the same index.
    /// </summary>
    private readonly Dictionary<int, IUnitModel> _indexToUnit = [];
    private readonly TextLabel[] _buttons = new TextLabel[Places];
    private Dictionary<string, IUnitModel> _units = [];
    private UnitDeploymentHud _deploymentHud = null!;
    private bool _showLinearHeroEvent, _showCampaignRestrictions, _showHeroReleaseEvent;
    private int _amountOfUnits = 8;

    public override string Name => "battle_unit_deployment_test";

    protected override void Show(GallerySheet sheet)
    {
        // Every unit counts 40, both in answers of the progression and in the models themselves,
        // so the sums shown can be checked by hand: four heroes reach the enemy's 160.
        _unitProgression._GetPowerForUnit = _ => PowerOfEach;
        _unitProgression._GetDifficultyIndexForPower = GetDifficultyIndexForPower;
        foreach (var unit in _unitProgression.AllUnits) ((TestUnitModel)unit)._Power = PowerOfEach;
        var row = Row(At(Stack(sheet.Body), Align.UpperCenter, 0, 0, sheet.Size.X, 130), 10);
        for (var i = 0; i < Places; i++)
        {
            // Each button needs a copy of its own. The loop variable is shared by the lambdas, so
            // without the copy every tap would report index 5, which is no place.
            var index = i;
            _buttons[i] = Act("", "button", row, () => HandleOnSpawnpointTapped(index)).Grow().GetInChildren<TextLabel>(inactive: true)[0];
            _buttons[i].Wrap = true;
        }
        _deploymentHud = InitScreen<UnitDeploymentHud>();
        _deploymentHud.Init(_widgetPool, _tooltipManager, new NullLogger(), _unitProgression.Object);
        _deploymentHud.SetCallbacks(this);
        sheet.Controls =
        [
            new DebugToggle("A hero's event", () => _showLinearHeroEvent, to => ShowAnew(_showLinearHeroEvent = to)),
            new DebugToggle("Somebody has to fight", () => _showCampaignRestrictions, to => ShowAnew(_showCampaignRestrictions = to)),
            new DebugToggle("A new hero", () => _showHeroReleaseEvent, to => ShowAnew(_showHeroReleaseEvent = to)),
            new DebugNumber("Heroes", 0, MostOffered, () => _amountOfUnits, to => ShowAnew(_amountOfUnits = to)),
        ];
        Show();
    }

    /// <summary>
    /// A tap on a taken place picks up its unit, and a hero in hand then takes the place. With an
    /// empty hand the tap does no more than pick up.
    /// </summary>
    public void HandleOnSpawnpointTapped(int index)
    {
        // Read before the old unit is picked up, because that call changes what is in the hand.
        var inHand = _deploymentHud.UnitInHand;
        // The previous unit leaves its place first, as the number of deployed units is limited.
        if (_indexToUnit.GetValueOrDefault(index) is { } before) _deploymentHud.PutUnitIntoHand(before.Id);
        // The interface has the last word: if it refuses the hero, neither the map nor the button
        // changes.
        if (inHand == null || !_deploymentHud.TryMarkUnitAsPlaced(inHand, isMachineOfWar: false)) return;
        _indexToUnit[index] = _units[inHand];
        _buttons[index].Text = $"Spawnpoint {index}\n{inHand}";
    }

    /// <summary>
    /// Frees the place of a unit that went into the hand. A null id, or a unit that stands nowhere,
    /// changes nothing.
    /// </summary>
    public void OnUnitInHand(string? unitId, bool isMachineOfWar)
    {
        foreach (var (index, unit) in _indexToUnit)
        {
            if (unit.Id != unitId) continue;
            // The loop is left right after this removal, so it doesn't go on over a changed
            // dictionary.
            _indexToUnit.Remove(index);
            _buttons[index].Text = $"Spawnpoint {index}";
            return;
        }
    }

    public void RemoveAllDeployedUnits()
    {
        for (var i = 0; i < Places; i++) _buttons[i].Text = $"Spawnpoint {i}";
        _indexToUnit.Clear();
    }

    public void Deploy(List<string> heroes, string? machineOfWar)
    {
        // Heroes beyond the five places are ignored. A refused hero leaves its place as it was,
        // and the next one doesn't move up: if the second of three is refused, places 0 and 2 are
        // filled.
        for (var i = 0; i < Math.Min(Places, heroes.Count); i++)
        {
            if (!_deploymentHud.TryMarkUnitAsPlaced(heroes[i], isMachineOfWar: false)) continue;
            _indexToUnit[i] = _units[heroes[i]];
            _buttons[i].Text = $"Spawnpoint {i}\n{heroes[i]}";
        }
    }

    public void RemoveUnit(string unitId) { }
    public void OnHandCancelled() => _deploymentHud.ClearHand();
    public bool StartBattle(List<string> unitIds) => true;

    /// <summary>
    /// The parameter is unused. It lets a control pass an assignment as the argument, which is
    /// evaluated first, so the new value is already stored when Show runs.
    /// </summary>
    private void ShowAnew(object _) => Show();

    private void Show()
    {
        // The places go first, as they still refer to units of the previous offer.
        RemoveAllDeployedUnits();
        var units = SomeRandomUnits(_amountOfUnits);
        // Finds the model for an id that the interface hands back. Ids must differ within an
        // offer, or ToDictionary throws.
        _units = units.ToDictionary(it => it.Id);
        _deploymentHud.Show(units, LeastUnits, MostUnits, CreateOptions(units.FirstOrDefault()));
    }

    /// <param name="first">The first offered unit; null for a deployment without special rules.</param>
    private Options CreateOptions(IUnitModel? first)
    {
        Options options = new() { enemyPower = EnemyPower };
        // With the number of heroes at 0 there is no first unit to build a rule around, so the
        // options carry just the enemy's power, whatever the toggles say.
        if (first?.GetProperties().FactionId is not { } faction) return options;
        // At most one special rule applies. If several toggles are on, the hero's event wins over
        // the restrictions, and those win over the new hero.
        if (_showLinearHeroEvent)
            options.linearHeroEvent = new()
            {
                HeroId = first.Id, MaxRarity = SomeRandomRarity(),
                BattleObjectives =
                [
                    new(new() { ObjectiveType = BattleObjectiveType.NoDamageTakenByAnyHero, Score = 20 }, true), new(new() { ObjectiveType = BattleObjectiveType.Faction, ObjectiveTarget = faction, Score = 10 }, true),
                ],
            };
        else if (_showCampaignRestrictions) options.campaign = new() { Restrictions = new() { RequiredFactions = [faction], RequiredUnits = [first.Id] } };
        else if (_showHeroReleaseEvent)
            options.heroReleaseEvent = new()
            {
                FactionId = faction, UnitModel = first,
                PossibleReward = new() { Reward = Reward.ForResource(ResourceType.scorePoints, 1), Source = LootSource.LiveEvent, Probability = 10, MinAmount = 1, MaxAmount = 28 },
            };
        return options;
    }

    /// <summary>
    /// Counts down from 3 as the player's power approaches the enemy's. Against 160, no heroes give
    /// 3, three heroes give 120 / 160 * 3 = 2.25, rounded down to 2, so 1, and four heroes give 0.
    /// More power than the enemy's can make it negative. The cast to float prevents a division of
    /// whole numbers.
    /// </summary>
    private static int GetDifficultyIndexForPower(int enemyUnitsAccumulatedPower, int playerUnitsAccumulatedPower) =>
        3 - (int)MathF.Floor((float)playerUnitsAccumulatedPower / enemyUnitsAccumulatedPower * 3);
}

/// <summary>Offers two heroes again and again, until none is left or no fallen one has to be replaced.</summary>
internal sealed class UnitDraftingScene : BaseTest
{
    private const int Offered = 2, Fighting = 5, MostUnits = 10;

    private UnitDraftingHud _hud = null!;
    private Button _showButton = null!;
    private List<IUnitModel> _unitsThatDied = [], _allRemainingUnits = [], _offered = [];
    private int _amountOfDeadUnits = 3, _amountOfRemainingUnits = 5;

    public override string Name => "battle_unit_drafting_test";

    protected override void Show(GallerySheet sheet)
    {
        _hud = InitScreen<UnitDraftingHud>();
        _hud.Init(_tooltipManager);
        _hud.Hide();
        _showButton = At(Act("Show", "button.primary", sheet.Body, HandleOnShowTapped), Align.UpperCenter, 0, 0, 400, 110);
        sheet.Controls =
        [
            new DebugNumber("Fallen heroes", 0, MostUnits, () => _amountOfDeadUnits, to => _amountOfDeadUnits = to),
            new DebugNumber("Heroes to choose from", 0, MostUnits, () => _amountOfRemainingUnits, to => _amountOfRemainingUnits = to),
        ];
        HandleOnShowTapped();
    }

    /// <summary>
    /// Starts a new draft with fresh random lists. Numbers changed in the controls take effect
    /// here, not in a draft that is already running.
    /// </summary>
    public void HandleOnShowTapped()
    {
        _showButton.SceneObject.SetActive(false);
        (_unitsThatDied, _allRemainingUnits) = (SomeRandomUnits(_amountOfDeadUnits), SomeRandomUnits(_amountOfRemainingUnits));
        ShowUnitDeploymentHud();
    }

    private void ShowUnitDeploymentHud()
    {
        // Sorting by random keys shuffles the remaining heroes, and the first two are offered. If
        // one is left, it is offered alone. The list is stored because the callback reports a
        // position in it.
        _offered = [.. _allRemainingUnits.OrderBy(_ => Rng.Value()).Take(Offered)];
        _hud.Show(new()
        {
            CanReroll = true, RerollCost = 1, RemainingUnitIds = _allRemainingUnits.ConvertAll(it => it.Id), UnitIdsThatDied = _unitsThatDied.ConvertAll(it => it.Id),
            FightingUnitIds = SomeRandomUnits(Fighting).ConvertAll(it => it.Id), UnitsToChooseFrom = [.. _offered.Select((unit, index) => new UnitDraftToChooseFrom(unit, index))],
        }, OnUnitChosenCallback, OnUnitPickOptionReroll);
    }

    /// <summary>
    /// One choice uses up one remaining hero and one fallen hero. With 3 fallen and 5 remaining
    /// there are three rounds, and two heroes are left over; with 5 fallen and 3 remaining there
    /// are three rounds as well.
    /// </summary>
    private void OnUnitChosenCallback(int logicalIndex)
    {
        // An index past the offered heroes removes nobody, yet a fallen hero still counts as
        // replaced.
        if (logicalIndex < _offered.Count) _allRemainingUnits.Remove(_offered[logicalIndex]);
        if (_unitsThatDied.Count > 0) _unitsThatDied.RemoveAt(0);
        if (_allRemainingUnits.Count > 0 && _unitsThatDied.Count > 0)
        {
            ShowUnitDeploymentHud();
            return;
        }
        _hud.Hide();
        _showButton.SceneObject.SetActive(true);
    }

    private static void OnUnitPickOptionReroll() { }
}

/// <summary>Shows how heroes gain experience after a battle: one whose numbers can be chosen, and five in a row.</summary>
internal sealed class BattleEndUnitPortraitScene : BaseTest
{
    private const float Pause = 0.5f, Width = 196, Height = 300;
    private const int MostXp = 2000;
    private const string Alone = "skorrKrawlik", Starred = "sarmaVessant";

    /// <summary>
    /// One row for each portrait at the top, from left to right. The rows cover a gain over several
    /// levels, a gain of nothing, a step to a last level without a next one, and fallen heroes.
    /// </summary>
    private static readonly (string Unit, (int Xp, int Level, int Max, bool HasNext) Before, (int Xp, int Level, int Max, bool HasNext) After, int Gained, bool IsDead)[] _top =
    [
        ("skorrWarden", (4, 1, 10, true), (6, 3, 50, true), 35, true), (Starred, (13, 3, 50, true), (13, 3, 50, true), 0, false), ("belvoraPellion", (17, 2, 20, true), (5, 3, 50, true), 30, false),
        ("sarmaAlmoric", (1700, 29, 1800, true), (0, 30, 0, false), 100, false), ("vethruCorruskar", (0, 30, 0, false), (0, 30, 0, false), 0, true),
    ];

    /// <summary>
    /// Three numbers before the battle, three after it, then the gain. The order must match the
    /// names in Show, as controls and HandleShow find them by index.
    /// </summary>
    private readonly int[] _numbers = [4, 1, 10, 6, 3, 50, 35];
    private BattleEndUnitPortrait _unitPortrait = null!;
    private BattleEndUnitPortrait[] _topUnitPortraits = [];
    private NamedEffects _animateXpProgressSoundEffects = null!;
    private bool _hasNextLevelNextLevel = true;

    public override string Name => "battle_end_unit_portrait_test";

    protected override void Show(GallerySheet sheet)
    {
        var template = PoolableWidget.CreateTemplate<BattleEndUnitPortrait>(sheet.Body, Width, Height);
        // The middle portrait has index 2, so the offsets are -408, -204, 0, 204 and 408. Another
        // number of rows would need another middle.
        _topUnitPortraits = [.. _top.Select((_, i) => Create(Align.UpperCenter, (i - 2) * (Width + 8)))];
        _unitPortrait = Create(Align.MiddleCenter, 0);
        _animateXpProgressSoundEffects = sheet.Body.SceneObject.Add<NamedEffects>();
        _animateXpProgressSoundEffects.effects.Add(UpdateXpState.CreateSound());
        ((TestUnitModel)_unitProgression._GetUnit!(Starred))._CurrentStarLevel = 3;
        string[] names = ["Experience before", "Level before", "Experience for that level", "Experience after", "Level after", "Experience for the next level", "Experience gained"];
        sheet.Controls =
        [
            .. names.Select((name, i) => new DebugNumber(name, 0, MostXp, () => _numbers[i], to => _numbers[i] = to)),
            new DebugToggle("There is a level after it", () => _hasNextLevelNextLevel, to => _hasNextLevelNextLevel = to),
            new DebugButton("Show", HandleShow), new DebugButton("Show progress", HandleShowProgress), new DebugButton("Show level up", HandleShowLevelUp), new DebugButton("Reset the row", ResetTopUnitPortraits),
            new DebugButton("Animate the row", AnimateTopUnitPortraits), new DebugButton("Level up the row", LevelUpTopUnitPortraits),
        ];
        ResetTopUnitPortraits();
        HandleShow();
        AnimateTopUnitPortraits();

        BattleEndUnitPortrait Create(Align corner, float x)
        {
            var portrait = _widgetPool.GetInstance(GuiId.GameHud, template, sheet.Body);
            At(portrait, corner, x, corner == Align.UpperCenter ? -40 : 0, Width, Height);
            portrait.Init(_widgetPool, _tooltipManager);
            return portrait;
        }
    }

    public void HandleShow() => _unitPortrait.Show(_unitProgression._GetUnit!(Alone), Xp((_numbers[0], _numbers[1], _numbers[2], true)), Xp((_numbers[3], _numbers[4], _numbers[5], _hasNextLevelNextLevel)),
        _numbers[6], isDead: false, hasXpBonus: false);

    /// <summary>
    /// Levelling up follows as the callback of the progress, so the two animations don't overlap.
    /// </summary>
    public void HandleShowProgress() => _unitPortrait.AnimateXpProgressIfNecessary(HandleShowLevelUp);
    public void HandleShowLevelUp() => _unitPortrait.AnimateLevelUpIfNecessary(() => { });

    private void ResetTopUnitPortraits()
    {
        foreach (var (portrait, (unit, before, after, gained, isDead)) in _topUnitPortraits.Zip(_top)) portrait.Show(_unitProgression._GetUnit!(unit), Xp(before), Xp(after), gained, isDead, hasXpBonus: false);
    }

    private void AnimateTopUnitPortraits()
    {
        // Counts the callbacks of this run. The first four return early; the fifth stops the
        // shared sound and, after half a second, starts the new levels. It relies on each portrait
        // calling back, even one that gained nothing.
        var finished = 0;
        _animateXpProgressSoundEffects.PlayEffect(UpdateXpState.ANIMATE_XP_PROGRESS_SOUND_EFFECT);
        foreach (var portrait in _topUnitPortraits)
            portrait.AnimateXpProgressIfNecessary(() =>
            {
                if (++finished < _topUnitPortraits.Length) return;
                _animateXpProgressSoundEffects.StopEffect(UpdateXpState.ANIMATE_XP_PROGRESS_SOUND_EFFECT);
                Tween.Pause(Pause).OnDone(LevelUpTopUnitPortraits);
            });
    }

    private void LevelUpTopUnitPortraits() => LevelUpTopUnitPortraits(0);

    /// <summary>Shows the new levels one after the other.</summary>
    private void LevelUpTopUnitPortraits(int index)
    {
        // Each portrait starts the next one from its own callback. The chain ends after the last
        // index, or at a portrait that is null.
        if (index < _topUnitPortraits.Length && _topUnitPortraits[index] != null) _topUnitPortraits[index].AnimateLevelUpIfNecessary(() => LevelUpTopUnitPortraits(index + 1));
    }

    private static UnitXp Xp((int Xp, int Level, int Max, bool HasNext) it) =>
        new() { CurrentXp = it.Xp, CurrentLevel = Level.CreateValidOrLockedLevel(it.Level), MaxXpForLevel = it.Max, HasNextLevel = it.HasNext, MaxXpForNextLevels = [] };
}
