/*
 * Keeps a unit's battle health beside its model, and offers a wrapper that adds critical and block
 * values to the stats of another model. Maximum health, remaining health and power are plain
 * fields set at construction, while the unit's own health is read from the model on each request.
 * The two can therefore differ, which is how a health buff is recognised.
 */
namespace KalnMeta;

/// <summary>A unit whose health lasts from battle to battle.</summary>
public class UnitModelWithHealth(IUnitModel unitModel, int maxHealth, int remainingHealth, int power, bool isNpc)
{
    public IUnitModel UnitModel = unitModel;
    public bool IsNpc = isNpc;
    /// <summary>The highest possible health. A buff can raise it above the unit's own value.</summary>
    public int MaxHealth = maxHealth;
    public int RemainingHealth = remainingHealth;
    public int Power = power;

    /// <summary>
    /// Power is read from the model once, here. Later changes to the model's stats do not reach the
    /// Power field.
    /// </summary>
    public UnitModelWithHealth(IUnitModel unitModel, int maxHealth, int remainingHealth, bool isNpc)
        : this(unitModel, maxHealth, remainingHealth, unitModel.GetPower(), isNpc) { }

    public UnitModelWithHealth(IUnitModel unitModel, int initialHealth, bool isNpc) : this(unitModel, initialHealth, initialHealth, isNpc) { }

    public bool IsDead() => RemainingHealth == 0;
    public bool IsFullHealth() => MaxHealth == RemainingHealth;
    public int GetHealthWithoutBuff() => UnitModel.GetStats().Health;
    /// <summary>
    /// With a stats health of 100 and a MaxHealth of 120 this is true; with equal values it is
    /// false.
    /// </summary>
    public bool HasHealthBuff() => GetHealthWithoutBuff() < MaxHealth;
    public DefendingUnitDto ToDefendingUnitDto() =>
        new() { unitInfo = new(UnitModel), maxHp = MaxHealth, remainingHp = RemainingHealth, power = Power, isNpc = IsNpc };

    public override string ToString() => $"id: {UnitModel.Id}, remainingHp: {RemainingHealth}, maxHp: {MaxHealth}, power: {Power}, isNpc: {IsNpc}";
}

/// <summary>A unit with additional critical and block values, as if it wore items.</summary>
public class EndlessUnitModel(IUnitModel unitModel) : AWrapperUnitModel(unitModel)
{
    private UnitDynamicStats _statModifiers;

    public void SetStatModifiersFromFakeItems(UnitDynamicStats statModifiers) => _statModifiers = statModifiers;

    public override UnitStats GetStats()
    {
        // The modifiers are added on top of the wrapped model's values; health and other stats
        // pass through as they are.
        UnitStats stats = BaseModel.GetStats();
        stats.CritDamage += _statModifiers.CritDamage;
        stats.CritChance += _statModifiers.CritChance;
        stats.BlockDamage += _statModifiers.BlockDamage;
        stats.BlockChance += _statModifiers.BlockChance;
        return stats;
    }
}
