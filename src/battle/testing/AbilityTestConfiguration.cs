namespace KalnBattle;

/// <summary>A small battle in which an ability, a trait or an effect can be watched: what stands where, and what is done.</summary>
public sealed class AbilityTestConfiguration
{
    public AbilityTestDetailConfiguration Options = new();
    public BoardConfiguration? Board;
    /// <summary>Those who join the second player in the first turn.</summary>
    public List<string> UnitsToSpawnInWave = [];
    public List<PredefinedAbilityUnit> PredefinedUnits = [];
    /// <summary>Numbers that count in place of those of the content.</summary>
    public List<ActiveAbilityTestConfig>? ActiveAbilityConfigs;
    public List<PassiveAbilityTestConfig>? PassiveAbilityConfigs;
    /// <summary>These replace all numbers of the trait.</summary>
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
    /// <summary>The rules of a live match, whose special tiles the board has then.</summary>
    public SyncPvpRuleSet? GameMode;
}

/// <summary>A unit or a machine, with the numbers of the content or with those given here.</summary>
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
    /// <summary>Is used up by blows, unlike the fixed one.</summary>
    public int Armor;
    public int BlockChance;
    public int BlockDamage;
    public int CritChance;
    public int CritDamage;
    /// <summary>With this or <see cref="Passive"/>, units of the content have none of their own abilities.</summary>
    public ActiveAbilityType Ability;
    public TriggeredAbilityType Passive;
    /// <summary>Units of the content have them besides their own.</summary>
    public List<UnitTrait> Traits = [];
    public bool IsBoss;
    public string FactionId = "";
    /// <summary>Those of units that cover several tiles, without the first.</summary>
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

    /// <summary>The same values at all levels; the last one of a name counts.</summary>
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

/// <summary>One step of what is done. Which fields it reads follows from its type.</summary>
public sealed class TestBattleAction
{
    public TestBattleActionType Type;
    public ActiveAbilityType Ability;
    public TestBattleActionTile? From;
    public TestBattleActionTile? To;
    /// <summary>Where the unit stands that is changed.</summary>
    public TestBattleActionTile? UnitAt;
    public float Seconds, Degrees;
    public int Points;
    public StatType Stat = StatType.Attack;
    /// <summary>The value of the stat, how many turns an effect lasts, the damage, or a chance in percent.</summary>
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
    /// <summary>Goes on with the second step, again and again.</summary>
    RepeatAll = 4,
    RestartBattle = 5, Ability = 6, SkipTurn = 7, SetHealth = 8,
    /// <summary>The unit seems to have it, and fights as before.</summary>
    SetStatInView = 9, AddTileEffect = 10, SetStat = 11, SetParent = 12, Kill = 13, Summon = 14, ResetAbility = 15, AddUnitEffect = 16, RotateTowards = 17,
    /// <summary>Brings one of those who were there at first.</summary>
    AddPredefinedUnit = 18,
    MachineAbility = 19,
    /// <summary>Aimed at the other player's machine.</summary>
    MachineOnMachineAbility = 20,
    AddMachineEffect = 21,
    /// <summary>Pushes a unit to another tile.</summary>
    Displace = 22,
    /// <summary>Over everything, however far.</summary>
    Fly = 23,
    /// <summary>From another unit.</summary>
    Flee = 24,
    /// <summary>Takes a unit from the board as if it had never been there.</summary>
    Remove = 25,
    Resurrect = 26,
    /// <summary>Past armour and shield.</summary>
    DirectDamage = 27,
    AbilityDamage = 28,
    /// <summary>A hit on the other player's machine, with the chance to destroy it.</summary>
    MachineDamage = 29,
    DestroyMachine = 30,
    /// <summary>At the ground, even where somebody stands.</summary>
    AbilityToTile = 31,
}
