using KalnCore;
using Newtonsoft.Json;

namespace KalnBattle;

/// <summary>The document from which a battle is built. Nothing in it is validated; recorded battles keep it as JSON.</summary>
public class BattleConfiguration
{
    public string? Id;
    /// <summary>The rules of a live battle between players; selects the special tiles of the board.</summary>
    public SyncPvpRuleSet? GameMode;
    /// <summary>Which of the board's spawn-point sets is used.</summary>
    public int SpawnPointSetIndex;
    public PlayersConfiguration Player = new();
    public PredefinedBossUnit? BossUnit;
    public List<PredefinedUnits> PredefinedUnits = [];
    public List<PredefinedMachinesOfWar> PredefinedMachines = [];
    /// <summary>Changes to predefined units, by unit id without level.</summary>
    public OrderedDictionary<string, List<UnitModifier>> UnitModifiers = [];
    public UnitSpawningOverTimeConfiguration UnitSpawningOverTime = new();
    public VictoryConfiguration Victory = new();
    public BattleConfigBoardConfiguration Board = null!;
    public TurnConfiguration Turn = new();
    public EnvironmentAbilitiesConfiguration EnvironmentAbilities = new();
    /// <summary>Every unit type that may appear.</summary>
    public List<UnitConfiguration> Units = [];
    /// <summary>Every tile type of the board.</summary>
    public List<BattleConfigTileConfiguration> Tiles = [];
    public AbilitiesConfiguration Abilities = new();
    /// <summary>The normal attack that every unit gets.</summary>
    public ActiveAbilityType DefaultActiveAbility;
    /// <summary>Abilities that the screen does not offer.</summary>
    public List<ActiveAbilityType> AbilitiesToHide = [];
    public DamageConfiguration Damage = new();
    public EffectConfiguration Effect = new();
    public TargetingConfiguration Targeting = new();
    /// <summary>The messages that are executed when the board has been populated. Recordings store them apart from the configuration.</summary>
    [JsonIgnore] public List<IInputMessage> StartingActions = [];
    public UtilitiesConfiguration Utilities = [];
    public ScoreConfiguration Score = new();
    public UnitProgressionConfiguration UnitProgression = new();
    /// <summary>Adding a unit publishes a group of its own.</summary>
    public bool UseGroupForAddUnit;
    /// <summary>The automatic units of human and network players do not play by themselves.</summary>
    public bool NoAutomaticUnitTurns;
    /// <summary>The computer player also uses the special abilities of the earlier roster.</summary>
    public bool EnableKalnAbilities;
    public bool IsTestBattle;
    public bool DisableTimeouts;
    public bool DisableActiveAbilitiesOnAI;
    /// <summary>A battle without a given seed starts with seed 0 instead of one from the clock.</summary>
    public bool DisableRandomness;
    public bool RandomizeAiInput;

    /// <summary>A copy that shares all records, lists and maps.</summary>
    public BattleConfiguration ShallowClone() => (BattleConfiguration)MemberwiseClone();

    /// <summary>The number of the player's spawn points, or the given maximum when that is smaller.</summary>
    public int GetMaxAmountOfUnitsToBring(int? maxAmountOfUnitsToBring, TeamId teamId, TeamPlayerIndex playerNr)
    {
        var group = Board.SpawnPointSets[SpawnPointSetIndex].GroupForPlayer(teamId, playerNr)
            ?? throw new InvalidOperationException($"Spawn-point set {SpawnPointSetIndex} of board {Board.Id} has no group for {teamId} {playerNr}");
        return Math.Min(maxAmountOfUnitsToBring ?? int.MaxValue, group.SpawnPoints.Count);
    }
}

public class PlayersConfiguration
{
    public SortedDictionary<PlayerId, PlayerConfiguration> Players = [];
    public List<PlayerId> TurnOrder = [];

    public (PlayerId Id, PlayerConfiguration Configuration)? FindPlayerConfigByType(PlayerType playerType) => Find(player => player.PlayerType == playerType);

    public (PlayerId Id, PlayerConfiguration Configuration)? FindPlayerConfigByTeam(TeamId teamId) => Find(player => player.TeamId == teamId);

    public (PlayerId Id, PlayerConfiguration Configuration)? FindHumanPlayerConfig(bool useAiAsBackup) =>
        FindPlayerConfigByType(PlayerType.Human) ?? (useAiAsBackup ? FindPlayerConfigByType(PlayerType.AI) : null);

    private (PlayerId, PlayerConfiguration)? Find(Predicate<PlayerConfiguration> matches)
    {
        foreach (var (id, player) in Players)
            if (matches(player)) return (id, player);
        return null;
    }
}

public class PlayerConfiguration
{
    public string? Name;
    public PlayerType PlayerType;
    public TeamId TeamId;
    public int MachineOfWarAmmo;
    public bool AreSpawnPointsTemporary;
    public DraftConfiguration Drafting = new();
    /// <summary>The rarity to which the player's added units are transformed.</summary>
    public Rarity? StartRarity;
    public int ReinforcementShield;
}

public class DraftConfiguration
{
    public List<string> UnitsToDraft = [];
    /// <summary>How many options one draft offers.</summary>
    public int? SelectionAmountPerDraft;
    public bool DraftAfterUnitDeath;
    public List<int> DraftInTurns = [];
    /// <summary>The reinforcement points that one drafted unit costs.</summary>
    public int DraftingReinforcementCost;
    public int RerollCost;
    public bool CanRerollDraft;
    public bool IsRandomCrashLanding;
    public bool IsPrioritized;
}

/// <summary>Waves of units that arrive in later turns.</summary>
public class UnitSpawningOverTimeConfiguration
{
    /// <summary>The waves by turn and player.</summary>
    public OrderedDictionary<int, OrderedDictionary<PlayerId, Wave>> Tiers = [];
    public bool UseAtomicGroup;
    public bool UseSpawnPointFromUnitIndex;

    public class Wave
    {
        public int Index;
        public List<UnitToSpawn> ToSpawn = [];
        public List<UnitToSpawn> ToSpawnOnComplete = [];
        /// <summary>The rarity to which the opposing players' units rise when the wave is beaten.</summary>
        public Rarity? UpgradeToRarity;
    }

    public class UnitToSpawn
    {
        /// <summary>The label of the spawn point to use.</summary>
        public string? SpawnPointTag;
        public int Group;
        public string UnitId = null!;
        public SpawnSource SpawnSource;
    }
}

public class VictoryConfiguration
{
    public List<LossConditionType> LossConditions = [];
    public OrderedDictionary<VictoryConditionType, AmountNeeded> VictoryConditions = [];
    public OrderedDictionary<VictoryPointSourceType, PointsPerTrigger> VictoryPointSources = [];
}

public class TurnConfiguration
{
    public ActiveAbilityType? UnitsOfTurnAbility;
    /// <summary>The next turn is prepared without waiting, also after the turn of a human or network player.</summary>
    public bool IsStartTurnAutomaticAfterHuman = true;
}

public class TargetingConfiguration
{
    /// <summary>Terrain can hide targets.</summary>
    public bool EnableObscuringTerrain;
    public bool CanUseAbilityMultipleTimesPerTurn = true;
}

public class EnvironmentAbilitiesConfiguration
{
    public List<EnvironmentAbilityConfiguration> EnvironmentAbilities = [];
    public List<EnhancementsEnvironmentAbilityConfiguration> EnhancementsEnvironmentAbilities = [];
}

/// <summary>The constants of the damage rules, in percent.</summary>
public class DamageConfiguration
{
    /// <summary>The bonus of an attacker that stands higher than the defender's main tile.</summary>
    public int ElevationBonus;
    /// <summary>The bonus of an attacker whose class is strong against the defender's.</summary>
    public int ClassBonus;
    /// <summary>Replaces the class bonus between opposing affinities.</summary>
    public int AffinityBonus;
    /// <summary>The share of an attack's damage that armour blocks.</summary>
    public int ArmorPercentage;
    /// <summary>How far the damage of a hit may lie above or below its base value.</summary>
    public int DamageSpreadPercentage;
    /// <summary>The share of a unit's initial health that a knock-back costs.</summary>
    public int KnockbackPercentage;
    public int RangedInMeleeReductionPercentage;
    public int TrenchReductionPercentage;
    public bool AllowOverkill;
    /// <summary>How far a kill's damage must exceed the remaining health to be an overkill, as a share of that health.</summary>
    public int OverkillDmgPctOfHealth;
    /// <summary>The rise of a damaged machine's chance to be destroyed, as a share of that chance.</summary>
    public int DamagedMachineDestroyChanceIncrease;
    public OrderedDictionary<DamageProfileType, DamageProfile> DamageProfiles = [];

    public NullableRef<DamageProfile> GetDamageProfile(DamageProfileType damageProfileType) => DamageProfiles.GetValueOrDefault(damageProfileType);
}

/// <summary>The constants of the effects of the same names.</summary>
public class EffectConfiguration
{
    public int PinnedDmgReductionPct;
    public int PinnedMovementReduction;
    public int StunnedMovement;
    public int StunnedDmgReductionPct;
    public int LumivexDmgBonusPct;
    public int IceCritDmgBonusPct;
    public int ContaminatedArmorReductionPct;
    public int MachineVengeanceExtraPct;
}

public class ScoreConfiguration
{
    /// <summary>Points by the id of the killed unit.</summary>
    public OrderedDictionary<string, int> Kill = [];
    /// <summary>Points by the turn of the completed wave.</summary>
    public OrderedDictionary<int, int> CompleteWave = [];
    public int TurnSkipped;
}

public class UnitProgressionConfiguration
{
    public List<HeroProgressionStepConfig> HeroProgressionSteps = [];

    public HeroProgressionStepConfig? GetProgressionConfig(Rarity rarity)
    {
        foreach (HeroProgressionStepConfig step in HeroProgressionSteps)
            if (step.Rarity == rarity) return step;
        return null;
    }
}

public readonly record struct HeroProgressionStepConfig(Rarity Rarity, Level MaxAbilityLevel);

/// <summary>The weights of the computer player's utilities.</summary>
public class UtilitiesConfiguration : OrderedDictionary<UtilityConfigCollectionType, UtilitiesConfigCollection>;

public class UtilitiesConfigCollection : OrderedDictionary<UtilityType, UtilityConfig>
{
    /// <summary>Lays another collection's weights over this one's.</summary>
    public void Add(UtilitiesConfigCollection collection)
    {
        foreach (var (type, weights) in collection) this.GetOrCreateAndAdd(type).SetOrAddRange(weights);
    }
}

public class UtilityConfig : OrderedDictionary<string, int>
{
    /// <summary>0 for a weight that is not configured.</summary>
    public int Get(string name) => TryGetValue(name, out int weight) ? weight : 0;
}

/// <summary>The units of one player, in the order in which they take the player's spawn points.</summary>
public class PredefinedUnits
{
    public PlayerId Id;
    public List<PredefinedUnit> Units = [];
}

public class PredefinedUnit
{
    public string UnitId = null!;
    public int? RemainingHealth;
    public int? MaxHealth;

    public PredefinedUnit() { }

    public PredefinedUnit(string unitId, int? remainingHealth = null, int? maxHealth = null) =>
        (UnitId, RemainingHealth, MaxHealth) = (unitId, remainingHealth, maxHealth);

    public static implicit operator PredefinedUnit(string unitId) => new(unitId);

    public override string ToString() => $"{UnitId} hp: {RemainingHealth?.ToString() ?? "?"} maxHp {MaxHealth?.ToString() ?? "?"}";
}

public class PredefinedMachinesOfWar
{
    public PlayerId Id;
    public PredefinedMachineOfWar? MachineOfWar;
}

public class PredefinedMachineOfWar
{
    public string? UnitId;

    public PredefinedMachineOfWar() { }

    public PredefinedMachineOfWar(string? unitId) => UnitId = unitId;

    public static implicit operator PredefinedMachineOfWar(string? unitId) => new(unitId);

    public override string ToString() => UnitId ?? "";
}

public class PredefinedBossUnit
{
    public PlayerId Id;
    public string UnitId = null!;
    /// <summary>The maximum health.</summary>
    public int? Health;
    public int? RemainingHealth;
    public List<UnitModifier>? Modifiers;
}

/// <summary>A unit type, or the type of a machine of war.</summary>
public class UnitConfiguration
{
    public string Id = null!;
    public string? VisualId;
    /// <summary>The id under which quests count the unit.</summary>
    public string? QuestUnitId;
    public string? Faction;
    public int Health = 1;
    /// <summary>Null for full health.</summary>
    public int? RemainingHealth;
    public int Armor;
    public int FixedArmor;
    public int Shield;
    public int Damage;
    public int Movement = 1;
    public int NumberOfMembers = 1;
    public int Range;
    public int CritChance;
    public int CritDamage;
    public int BlockChance;
    public int BlockDamage;
    public int Power;
    public int AbilityVariablesMultiplierPercentage;
    public int Level = 1;
    /// <summary>The weapons; an empty list where a recording has null.</summary>
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public List<WeaponProfile> Weapons = [];
    public DamageType DamageType;
    public DamageType ArmorType;
    public List<ActiveAbilityType> ActiveAbilities = [];
    public List<TriggeredAbilityType> PassiveAbilities = [];
    public Level ActiveAbilityLevel = new(1);
    public Level PassiveAbilityLevel = new(1);
    public UnitAffinity Affinity;
    public UnitClass Class;
    public List<UnitTrait> Traits = [];

    public IEnumerable<string> GetAllAbilityIds()
    {
        foreach (ActiveAbilityType ability in ActiveAbilities) yield return ability.ToString();
        foreach (TriggeredAbilityType ability in PassiveAbilities) yield return ability.ToString();
    }

    /// <summary>Whether the ability is the second of two active ones. It has the level that other units give to their passive ability.</summary>
    public bool IsSecondary(ActiveAbilityType ability) => ActiveAbilities is [_, var second, ..] && second == ability;

    public override string ToString() => $"UnitConfiguration({Id}, Faction: {Faction})";
}
