/*
 * Supplies SandboxContainer with units and boards and reacts to the settings that change which
 * units are offered. OnCreated builds the panel and the level fields, Init brings the progression
 * on which the unit lists depend, and Show resets the levels and opens the panel. Toggles and
 * level fields change the state here, then send freshly created lists to the panel. Without a
 * panel the screen can still serve as a source of units and boards, once Init has run.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;
using static KalnClient.SandboxLayout;

namespace KalnClient;

/// <summary>Lets a developer set up battles, and provides the units and boards for them.</summary>
public sealed partial class SandboxScreen : MainNavigationMenu, IBackButtonControlled
{
    /// <summary>
    /// A star at the start, the end or both makes a pattern match the end, the start or any part of
    /// an id; IsBlacklisted reads them so.
    /// </summary>
    private readonly List<string> _blacklistedUnitIds = ["*LootObj*", "*Boss*", "skorrNpc1TutWarrior", "skorrNpc2TutFlensedOne"];
    /// <summary>
    /// The ids contain "Boss" and would be caught by the blacklist above, so LoadWhitelistedUnits
    /// adds them by name without that check.
    /// </summary>
    private readonly List<string> _additionalUnits = ["GuildBoss3Minion1SkorrTarquel", "GuildBoss3Minion2SkorrSkeveth", "GuildBoss3Minion3SkorrMenhir"];
    /// <summary>
    /// Kept apart from the other units, as the panel offers them to the second player alone.
    /// </summary>
    private readonly List<string> _testBossUnits = ["GuildBoss6Boss1VharrHowlerSlayer"];
    private bool _useRealUnits, _includePowerUps;
    /// <summary>
    /// The chosen levels, and the limits to which ReadLevel clamps a typed one.
    /// </summary>
    private int _heroLevel, _npcLevel, _maxHeroLevel, _maxNpcLevel;
    private UserProgression _userProgression = null!;
    private Action? _onBackButtonPressed;

    public SandboxContainer SandboxContainer { get; private set; } = null!;
    public InputField? HeroLevelInput { get; private set; }
    public InputField? NPCLevelInput { get; private set; }
    private IUnitProgression Units => _userProgression.UnitProgression;

    public void Init(UserProgression? userProgression, Action<ISandboxBattleConfig> startBattle, Action onBackButtonPressed)
    {
        (_userProgression, _onBackButtonPressed) = (userProgression!, onBackButtonPressed);
        // Needs the progression assigned just before, and runs even without a panel because the
        // unit lists use these levels.
        ResetLevels();
        // There is no panel if the screen only provides units and boards.
        SandboxContainer?.Init(
            startBattle, WidgetPool ?? Globals.Get().menuSystems.WidgetPool, userProgression!.TreasureBeachProgression, userProgression.WavesProgression, Units,
            userProgression.SyncPvpProgression);
    }

    public override void Show()
    {
        // Comes before the lists are read below, since the units are created at the levels set
        // here.
        ResetLevels();
        base.Show();
        BackButtonManager?.Register(this);
        SandboxContainer.Show(WhitelistedUnits, AvailableBoards, Machines, TestBosses);
    }

    protected override void HideInternal()
    {
        base.HideInternal();
        BackButtonManager?.Unregister(this);
        SandboxContainer.Hide();
    }

    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.Yes;
    public bool IsPopup => false;
    public bool ShouldBeAlwaysOnTop => false;
    public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => true;
    public void HandleOnBackButtonPressed() => _onBackButtonPressed?.Invoke();

    /// <summary>The heroes, then the enemies that are no variants of them, at the chosen levels. The units are created at each call.</summary>
    public List<IUnitModel> WhitelistedUnits => LoadWhitelistedUnits();
    public List<IUnitModel> Machines => LoadMachine();
    public List<IUnitModel> TestBosses => LoadBosses();

    /// <param name="blacklistedUnitIds">The ids of units that are left out. A star at an end stands for any letters.</param>
    public static bool IsBlacklisted(string unitId, List<string> blacklistedUnitIds, bool blackListPowerUps)
    {
        // The level is cut off first, as it would keep exact patterns and those for the end of an
        // id from matching.
        var id = UnitNamingConventions.GetUnitIdWithoutLevel(unitId);
        // The patterns count in any case, the power-ups just when the flag is set, because &&
        // binds tighter than ||.
        return blacklistedUnitIds.Exists(Matches) || blackListPowerUps && id.Contains("powup", StringComparison.Ordinal);

        bool Matches(string pattern)
        {
            var core = pattern.Replace("*", "");
            // "*Boss*" has the core "Boss" and matches GuildBoss3Minion1SkorrTarquel, while
            // "skorrNpc1TutWarrior" has no star and must be equal.
            return (pattern.StartsWith('*'), pattern.EndsWith('*')) switch
            {
                (true, true) => id.Contains(core, StringComparison.Ordinal),
                (true, false) => id.EndsWith(core, StringComparison.Ordinal),
                (false, true) => id.StartsWith(core, StringComparison.Ordinal),
                _ => id == pattern,
            };
        }
    }

    internal List<IUnitModel> LoadHeroesAndEnemies()
    {
        // Heroes go in first, so that AddOthers can measure the enemies against them and leave out
        // their variants.
        var units = LoadHeroes(hero => !hero.IsMachineOfWar() && !IsBlacklisted(hero));
        AddOthers(units, Units.GetAllNpcsAtLevel(_npcLevel).Where(npc => !npc.IsMachineOfWar() && !IsBlacklisted(npc)));
        return units;
    }

    private List<IUnitModel> LoadWhitelistedUnits()
    {
        var units = LoadHeroesAndEnemies();
        // A boss unit is skipped if a listed id already contains its id. The additional units
        // follow last, without this comparison.
        foreach (var npc in _userProgression.guildBossProgression.GetAllGuildBossNpcsAtMaxLevel())
            if (!IsBlacklisted(npc) && !units.Exists(unit => unit.Id.Contains(npc.Id, StringComparison.Ordinal))) units.Add(npc);
        units.AddRange(LoadNamedUnits(_additionalUnits));
        return units;
    }

    /// <summary>Adds enemies, but not those whose id contains that of a listed unit or is part of one.</summary>
    internal static void AddOthers(List<IUnitModel> units, IEnumerable<IUnitModel> npcs)
    {
        // The list grows during the loop, so an enemy is compared with those accepted before it as
        // well, and of two related ids the earlier one stays.
        foreach (var npc in npcs)
        {
            var id = UnitNamingConventions.GetUnitIdWithoutLevel(npc.Id);
            // With "abc" listed, both "abcElite" and "ab" are left out. The level is removed from
            // the new id so that it does not hinder the comparison.
            if (!units.Exists(unit => id.Contains(unit.Id, StringComparison.Ordinal) || unit.Id.Contains(id, StringComparison.Ordinal))) units.Add(npc);
        }
    }

    private List<IUnitModel> LoadMachine()
    {
        var universe = Globals.Get().currentKalnUniverse;
        // Machines come from the same source as the heroes, but have to be releasable and are not
        // checked against the blacklist.
        return LoadHeroes(unit => unit.IsMachineOfWar() && universe.IsUnitReleasable(unit.Id));
    }

    private List<IUnitModel> LoadBosses() => LoadNamedUnits(_testBossUnits);

    /// <summary>Returns the heroes: the player's own if they are wanted and unlocked, otherwise new ones at the chosen level.</summary>
    private List<IUnitModel> LoadHeroes(Predicate<IUnitModel> isOffered)
    {
        var owned = Units.GetUnlockedUnitIds();
        // The collection is disposed at the end of the method, so the result must be a finished
        // list and not a query that is still to run.
        using var all = Units.GetAllUnitsAndMachines();
        return [.. from unit in all where isOffered(unit) select _useRealUnits && owned.Contains(unit.Id) ? Units.GetUnit(unit.Id) : new HotseatUnitModel(unit.Id, Units, UnitRarity.Rare, _heroLevel)];
    }

    /// <summary>Returns these units at their highest level. Units that the content does not have are left out.</summary>
    private List<IUnitModel> LoadNamedUnits(List<string> ids) =>
        [.. from id in ids where Units.IsNpcConfig(id) select Units.GetUnitOfAnyKind(UnitNamingConventions.GetUnitIdWithLevel(id, Units.GetMaxProgressionLevel(id)))];

    private bool IsBlacklisted(IUnitModel unit) => IsBlacklisted(unit.Id, _blacklistedUnitIds, blackListPowerUps: !_includePowerUps);

    public void HandleOnToggleUseRealUnits(bool isOn)
    {
        _useRealUnits = isOn;
        // LoadUnits empties the picks, unlike a change of level, which goes through ReloadUnits
        // and keeps them.
        SandboxContainer.LoadUnits(isOn, WhitelistedUnits, Machines, TestBosses);
    }

    public void HandleOnToggleIncludePowerUp(bool isOn)
    {
        _includePowerUps = isOn;
        SandboxContainer.LoadUnits(_useRealUnits, WhitelistedUnits, Machines, TestBosses);
    }

    /// <summary>
    /// The text passed in is not used; ReadLevel takes it from the field, which it also has to
    /// correct.
    /// </summary>
    public void HandleOnHeroLevel(string text) => ReadLevel(HeroLevelInput, ref _heroLevel, _maxHeroLevel);
    public void HandleOnNpcLevel(string text) => ReadLevel(NPCLevelInput, ref _npcLevel, _maxNpcLevel);

    public void HandleOnLevelReset()
    {
        ResetLevels();
        SandboxContainer.ResetAdvancedOptions();
        // ResetLevels writes the fields silently, so the panel learns of the new levels through
        // this call. Picks that are still offered stay.
        UpdateUnits();
    }

    protected override void OnCreated()
    {
        // The panel is created here, ahead of the controls below, which are placed in its
        // UnitSettings.
        SandboxContainer = Shape.New<RectTransform>("SandboxContainer", "", this).Stretch().SceneObject.Add<SandboxContainer>();
        var settings = SandboxContainer.UnitSettings;
        // Two columns of 506 with a gap of 20, so the second one starts at 526.
        const float right = 526, half = 506;
        Text("Units", "heading", settings, Align.UpperLeft, 0, 0, 800, 50).Color = Theme.Color("muted");
        Toggle("Heroes as the player has them", settings, Align.UpperLeft, 0, -60, half).Changed.Add(HandleOnToggleUseRealUnits);
        Toggle("Power-ups too", settings, Align.UpperLeft, right, -60, half).Changed.Add(HandleOnToggleIncludePowerUp);
        HeroLevelInput = Level("Level of heroes", 0, HandleOnHeroLevel);
        NPCLevelInput = Level("Level of enemies", right, HandleOnNpcLevel);
        // The third row: -60 - 2 * (64 + 10) = -208.
        Button("RESET LEVELS", "button", settings, Align.UpperRight, 0, -60 - 2 * (Line + 10), half, HandleOnLevelReset);

        InputField Level(string text, float x, Action<string> onEnded)
        {
            Text(text, "body", settings, Align.UpperLeft, x, -60 - Line - 10, 340, Line);
            // The field ends flush with its column: 506 - 130 = 376 from the left, which leaves 36
            // after the label of 340.
            var field = Input(text, settings, Align.UpperLeft, x + half - 130, -60 - Line - 10, 130);
            field.Ended.Add(onEnded);
            return field;
        }
    }

    /// <summary>
    /// Every call creates new models, which ReloadUnits matches to the picks by id.
    /// </summary>
    private void UpdateUnits() => SandboxContainer.ReloadUnits(_useRealUnits, WhitelistedUnits, Machines, TestBosses);

    /// <summary>Offers enemies at their highest level, until another one is chosen.</summary>
    internal void OfferStrongestEnemies() => _npcLevel = _maxNpcLevel;

    private void ResetLevels()
    {
        (_maxHeroLevel, _maxNpcLevel) = (Units.GetMaxHeroProgressionLevel(), Units.GetMaxNpcLevel());
        // The starting levels are the highest for a Rare hero and, for enemies, for a Legendary
        // one; the limits taken above may lie elsewhere.
        ResetCurrentUnitLevels();
        // The fields are null when no panel was created. Writing silently keeps the handlers from
        // loading the units again.
        HeroLevelInput?.SetSilently(_heroLevel.ToString());
        NPCLevelInput?.SetSilently(_npcLevel.ToString());
    }

    private void ResetCurrentUnitLevels() =>
        (_heroLevel, _npcLevel) = (Units.GetMaxHeroProgressionLevelForRarity(UnitRarity.Rare), Units.GetMaxHeroProgressionLevelForRarity(UnitRarity.Legendary));

    /// <summary>Reads a level from a field. A text that is no number is ignored.</summary>
    private void ReadLevel(InputField? field, ref int level, int max)
    {
        var before = level;
        // With a limit of 50, "70" becomes 50, "-3" becomes 0, and "abc" keeps the old level.
        if (int.TryParse(field!.Text, out var typed)) level = Math.Clamp(typed, 0, max);
        // Shows the level that really applies, also after a text that was ignored or clamped.
        field.SetSilently(level.ToString());
        // Creating the units anew is spared when nothing changed. The level is passed by
        // reference, so UpdateUnits already sees the new value in the field of the class.
        if (level != before) UpdateUnits();
    }
}
