namespace KalnBattle;

/// <summary>A small battle that shows an ability, a trait or an effect: its board and units, and the steps to carry out.</summary>
public sealed class AbilityTestConfiguration
{
    public AbilityTestDetailConfiguration Options = new();
    public BoardConfiguration? Board;
    /// <summary>The ids of the units that join the second player in the first turn.</summary>
    public List<string> UnitsToSpawnInWave = [];
    public List<PredefinedAbilityUnit> PredefinedUnits = [];
    /// <summary>Values that replace those of the game content.</summary>
    public List<ActiveAbilityTestConfig>? ActiveAbilityConfigs;
    public List<PassiveAbilityTestConfig>? PassiveAbilityConfigs;
    /// <summary>Values that replace all values of the trait.</summary>
    public List<TraitTestConfig>? TraitConfigs;
    public List<TestBattleAction> Actions = [];
}

public sealed class AbilityTestDetailConfiguration
{
    public ActiveAbilityType DefaultAttackAbility = ActiveAbilityType.Brem_NormalAttack;
    public TriggeredAbilityType EnvironmentAbility;
    public bool EnableOverkill;
    public int OverkillDmgPctOfHealth = 100;
    public bool DisableRandomness;
    /// <summary>The rules of a live match, which add special tiles to the board.</summary>
    public SyncPvpRuleSet? GameMode;
}

/// <summary>A unit or a machine, with the values of the game content or with those given here.</summary>
public sealed class PredefinedAbilityUnit
{
    public int Col;
    public int Row;
    public bool TakeStatsFromConfig;
    public List<PredefinedUnitWeapon> Weapons = [new(), new() { IsMelee = true }];
    public int Movement = 2;
    public int NrOfMembers = 1;
    public int Attack = 50;
    public int Health = 100;
    public int FixedArmor = 5;
    /// <summary>The armour that attacks use up, unlike the fixed armour.</summary>
    public int Armor;
    public int BlockChance;
    public int BlockDamage;
    public int CritChance;
    public int CritDamage;
    /// <summary>If this or <see cref="Passive"/> is set, a unit of the game content loses its own abilities.</summary>
    public ActiveAbilityType Ability;
    public TriggeredAbilityType Passive;
    /// <summary>Traits that a unit of the game content gets in addition to its own.</summary>
    public List<UnitTrait> Traits = [];
    public bool IsBoss;
    public string FactionId = "";
    /// <summary>The further tiles of a unit that covers several.</summary>
    public List<PredefinedUnitPosition> OtherFeetPositions = [];
    public List<ActiveAbilityType> AdditionalAbility = [];
    public List<TriggeredAbilityType> AdditionalPassive = [];
    public TeamWithPlayerIndex TeamPlayerIndex = TeamWithPlayerIndex.Team1Player1;
    public bool IsMachine;
    public string? UnitId;
}

public sealed class PredefinedUnitWeapon
{
    public DamageProfileType DamageProfile = DamageProfileType.None;
    public int Hits = 1;
    public bool IsMelee;
    public int Range = 2;
}

public sealed class PredefinedUnitPosition
{
    public int Col;
    public int Row;
}

public sealed class ActiveAbilityTestConfig
{
    public ActiveAbilityType Ability;
    public AbilityTestConfig Config = new();
}

public sealed class PassiveAbilityTestConfig
{
    public TriggeredAbilityType Ability;
    public AbilityTestConfig Config = new();
}

public sealed class TraitTestConfig
{
    public UnitTrait Trait;
    public AbilityTestConfig Config = new();
}

public sealed class AbilityTestConfig
{
    public List<AbilityConfigVariableValue> Variables = [];
    public List<AbilityConfigConstantValue> Constants = [];
    public AttackRangeType AttackRangeType;

    /// <summary>Creates the configuration, with the same values at all levels. The last value of each name counts.</summary>
    public AbilityConfiguration GenerateAbilityConfig()
    {
        AbilityConfiguration configuration = new() { AttackRangeType = AttackRangeType };
        foreach (var variable in Variables) configuration.Add(variable.Key, variable.Value is { } value ? [value] : new List<string>());
        foreach (var constant in Constants) configuration.Add(constant.Key, constant.Value!);
        return configuration;
    }
}

public sealed class AbilityConfigVariableValue
{
    public AbilityVariableType Key;
    public string? Value;
}

public sealed class AbilityConfigConstantValue
{
    public AbilityConstantType Key;
    public string? Value;
}

/// <summary>One step of the test. Its type decides which fields are used.</summary>
public sealed class TestBattleAction
{
    public TestBattleActionType Type;
    public ActiveAbilityType Ability;
    public TestBattleActionTile? From;
    public TestBattleActionTile? To;
    /// <summary>The tile of the unit that the step changes.</summary>
    public TestBattleActionTile? UnitAt;
    public float Seconds, Degrees;
    public int Points;
    public StatType Stat = StatType.Attack;
    /// <summary>The value of a stat, the duration of an effect in turns, the damage, or a chance in percent.</summary>
    public int Amount;
    public EffectType TileEffect = EffectType.Fire;
    public string? UnitId;
    public EffectType Effect;
}

public sealed class TestBattleActionTile
{
    public int Col;
    public int Row;

    public override string ToString() => $"{Col}/{Row}";
}

public enum TestBattleActionType
{
    Move = 0, Attack = 1, Wait = 2, RotateTo = 3,
    /// <summary>Repeats all steps from the second one on, without an end.</summary>
    RepeatAll = 4,
    RestartBattle = 5, Ability = 6, SkipTurn = 7, SetHealth = 8,
    /// <summary>Changes a stat only in the display, not in the battle.</summary>
    SetStatInView = 9, AddTileEffect = 10, SetStat = 11, SetParent = 12, Kill = 13, Summon = 14, ResetAbility = 15, AddUnitEffect = 16, RotateTowards = 17,
    /// <summary>Adds one of the units that were there at the start.</summary>
    AddPredefinedUnit = 18,
    MachineAbility = 19,
    /// <summary>Uses the ability on the other player's machine.</summary>
    MachineOnMachineAbility = 20,
    AddMachineEffect = 21,
    /// <summary>Pushes a unit to another tile.</summary>
    Displace = 22,
    /// <summary>Moves a unit over all obstacles and any distance.</summary>
    Fly = 23,
    /// <summary>Makes a unit flee from another one.</summary>
    Flee = 24,
    /// <summary>Removes a unit from the board without killing it.</summary>
    Remove = 25,
    Resurrect = 26,
    /// <summary>Deals damage that ignores armour and shield.</summary>
    DirectDamage = 27,
    AbilityDamage = 28,
    /// <summary>Hits the other player's machine, which may destroy it.</summary>
    MachineDamage = 29,
    DestroyMachine = 30,
    /// <summary>Uses the ability on a tile, even if a unit stands there.</summary>
    AbilityToTile = 31,
}
