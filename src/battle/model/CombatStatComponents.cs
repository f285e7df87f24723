/*
 * Holds the combat values of an entity, one component class for each stat, plus its weapons. The
 * base classes do the arithmetic on initial, modified and remaining values; the classes here add
 * an identity, limits and any extra state. Each class looks up its ComponentId once by its own
 * type and returns it from GetComponentId, so code with only a base reference can still tell which
 * stat it has. Classes that own a collection extend Copy, so that a copied entity can change its
 * collection without touching the source.
 */
namespace KalnBattle;

public sealed class AttackComponent : StatComponent
{
    /// <summary>
    /// Resolved once when the type is initialised; the ComponentIds table must already hold this
    /// type by then. The other components follow the same pattern.
    /// </summary>
    public static readonly ComponentId ComponentId = ComponentIds[typeof(AttackComponent)];

    /// <summary>The targets that the unit is forced to attack.</summary>
    public List<EntityId> OnlyTargets = [];

    public override ComponentId GetComponentId() => ComponentId;

    /// <summary>
    /// The base makes the copy and this step gives it a target list of its own; without it, the
    /// copy's list would depend on what the base does with references. A new collection field needs
    /// the same treatment.
    /// </summary>
    public override IComponent Copy()
    {
        var copy = (AttackComponent)base.Copy();
        copy.OnlyTargets = [.. OnlyTargets];
        return copy;
    }

    public override string ToString() =>
        $"[Attack Damage:{CurrentValue}, InitialDamage:{InitialValue}, ModifiedValue:{ModificationValue}, OverrideValue:{OverrideValue}]";
}

public sealed class DefenseComponent : StatComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(DefenseComponent)];

    public override ComponentId GetComponentId() => ComponentId;
    public override string ToString() => DescribeAs("Defense");
}

public sealed class CritChanceComponent : StatComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(CritChanceComponent)];

    public override ComponentId GetComponentId() => ComponentId;
    /// <summary>
    /// A chance is a percentage, so modifications cannot usefully raise it beyond certainty. Crit
    /// damage below sets no such limit.
    /// </summary>
    public override int GetMaximumValue() => 100;
    public override string ToString() => DescribeAs("CritChance");
}

public sealed class CritDamageComponent : StatComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(CritDamageComponent)];

    public override ComponentId GetComponentId() => ComponentId;
    public override string ToString() => DescribeAs("CritDamage");
}

public sealed class EvasionChanceComponent : StatComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(EvasionChanceComponent)];

    public override ComponentId GetComponentId() => ComponentId;
    public override string ToString() => DescribeAs("EvasionChance");
}

public sealed class RangeComponent : StatComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(RangeComponent)];

    public override ComponentId GetComponentId() => ComponentId;
    public override string ToString() => DescribeAs("Range");
}

/// <summary>What keeps a unit from moving: an effect, and the player behind it.</summary>
public readonly record struct UnitMovementBlocker(EntityId PlayerId, EntityId EffectId);

public sealed class MovementComponent : StatComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(MovementComponent)];

    /// <summary>The effects that stop the unit from moving.</summary>
    public OrderedDictionary<EntityId, UnitMovementBlocker> Blockers = [];

    public AbilityOrEffect? LastMovedBy;
    public UnitPositionId? TurnStartPosition;
    public UnitPositionId? PreviousPosition;
    public UnitPositionId? PreviousPositionThisTurn;
    public UnitPositionId? PendingPosition;

    public override ComponentId GetComponentId() => ComponentId;

    /// <summary>The movement of a unit that can move at all never falls below one step.</summary>
    public override int GetMinimumValue() => InitialValue > 0 ? 1 : 0;

    /// <summary>
    /// Looks only at the blockers, not at the movement value. As they are keyed by id, a unit held
    /// by two effects stays held when one of them is removed.
    /// </summary>
    public bool IsAllowedToMove() => Blockers.Count == 0;

    /// <summary>
    /// The new dictionary keeps the order of the entries. Its values are read-only structs, so
    /// copying the entries is enough to separate the two units' blockers.
    /// </summary>
    public override IComponent Copy()
    {
        var copy = (MovementComponent)base.Copy();
        copy.Blockers = new(Blockers);
        return copy;
    }

    public override string ToString() => DescribeAs("Movement");
}

public sealed class FixedArmorComponent : StatComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(FixedArmorComponent)];

    public override ComponentId GetComponentId() => ComponentId;
    public override string ToString() => $"[FixedArmor Initial:{InitialValue} Current:{CurrentValue}]";
}

/// <summary>A stat that is added to another one, and may be negative.</summary>
public abstract class ExtraStatComponent : StatComponent
{
    /// <summary>
    /// Removes the lower limit so that a penalty can take the extra below zero. It is sealed, so no
    /// derived stat can bring a limit back.
    /// </summary>
    public sealed override int GetMinimumValue() => int.MinValue;
}

public sealed class ExtraHitsComponent : ExtraStatComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(ExtraHitsComponent)];

    public override ComponentId GetComponentId() => ComponentId;
    public override string ToString() => $"[ExtraHits Initial:{InitialValue} Current:{CurrentValue}]";
}

/// <summary>
/// Kept apart from ExtraHitsComponent by its own type and id, so a bonus to melee hits can change
/// without touching the general one. Pierce is likewise split into melee and ranged.
/// </summary>
public sealed class ExtraHitsMeleeComponent : ExtraStatComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(ExtraHitsMeleeComponent)];

    public override ComponentId GetComponentId() => ComponentId;
    public override string ToString() => $"[ExtraHitsMelee Initial:{InitialValue} Current:{CurrentValue}]";
}

public sealed class ExtraPierceMeleeComponent : ExtraStatComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(ExtraPierceMeleeComponent)];

    public override ComponentId GetComponentId() => ComponentId;
    public override string ToString() => $"[ExtraPierceMelee Initial:{InitialValue} Current:{CurrentValue}]";
}

public sealed class ExtraPierceRangedComponent : ExtraStatComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(ExtraPierceRangedComponent)];

    public override ComponentId GetComponentId() => ComponentId;
    public override string ToString() => $"[ExtraPierceRanged Initial:{InitialValue} Current:{CurrentValue}]";
}

public sealed class ExtraRangeComponent : ExtraStatComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(ExtraRangeComponent)];

    public override ComponentId GetComponentId() => ComponentId;
    public override string ToString() => $"[ExtraRange Initial:{InitialValue} Current:{CurrentValue}]";
}

public sealed class ExtraMaxDamageComponent : ExtraStatComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(ExtraMaxDamageComponent)];

    public override ComponentId GetComponentId() => ComponentId;
    public override string ToString() => $"[ExtraMaxDamage Initial:{InitialValue} Current:{CurrentValue}]";
}

public sealed class BlockChanceComponent : MultiValueStatComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(BlockChanceComponent)];

    public override ComponentId GetComponentId() => ComponentId;
    /// <summary>
    /// The same limit of 100 percent as for the crit chance, here on a stat that holds several
    /// values.
    /// </summary>
    public override int GetMaximumValue() => 100;
    public override string ToString() => DescribeAs("BlockChance");
}

public sealed class BlockDamageComponent : MultiValueStatComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(BlockDamageComponent)];

    public override ComponentId GetComponentId() => ComponentId;
    public override string ToString() => DescribeAs("BlockDamage");
}

/// <summary>The effect that keeps a unit from being healed.</summary>
public readonly record struct HealBlocker(EntityId EffectId);

/// <summary>
/// Tracks remaining health against a current maximum, and adds death, waiting damage and blocked
/// healing to the fill-up behaviour of the base.
/// </summary>
public sealed class HealthComponent : FillUpStatComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(HealthComponent)];

    public bool HasDiedOnce;

    /// <summary>Damage that waits to be applied.</summary>
    public Damage? PendingDamage;

    /// <summary>The effects that stop the unit from being healed.</summary>
    public OrderedDictionary<EntityId, HealBlocker> HealBlockers = [];

    public override ComponentId GetComponentId() => ComponentId;

    /// <summary>Whether the health is used up. A unit that never had health is alive, unless its minimum is -1.</summary>
    public bool IsDead() => RemainingValue < 1 && (CurrentMaximumValue > 0 || MinimumValue == -1);

    /// <summary>
    /// With a maximum of 50 and 0 remaining the unit is dead. With a maximum of 0 and 0 remaining
    /// it is alive if MinimumValue is 0, but dead if it is -1.
    /// </summary>
    public bool IsAlive() => !IsDead();
    /// <summary>
    /// Tests the maximum, not what remains, so a unit whose health is used up still counts.
    /// </summary>
    public bool IsUnitWithHealthStat() => CurrentMaximumValue > 0;
    public bool IsWounded() => Missing() > 0;

    /// <summary>
    /// Separates the heal blockers of the two units; the other fields are left as the base copies
    /// them.
    /// </summary>
    public override IComponent Copy()
    {
        var copy = (HealthComponent)base.Copy();
        copy.HealBlockers = new(HealBlockers);
        return copy;
    }

    public override string ToString() =>
        $"[Health Initial:{InitialValue} Maximum:{CurrentMaximumValue} Remaining:{RemainingValue}, MinimumValue:{MinimumValue}]";
}

public sealed class ArmorComponent : FillUpStatComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(ArmorComponent)];

    /// <summary>The kind of damage that the armour stops; universal armour stops every kind.</summary>
    public DamageType Type;

    public override ComponentId GetComponentId() => ComponentId;

    /// <summary>
    /// Universal matches from either side, as the damage asked about or as the armour's own type.
    /// Otherwise the two types must be equal.
    /// </summary>
    public bool MatchesDamageType(DamageType damageType) =>
        damageType == DamageType.Universal || damageType == Type || Type == DamageType.Universal;

    /// <summary>
    /// A null type means no filter, and the amount goes straight to the base's limit. A type that
    /// does not match gives 0, so the FillUp below, which passes this result on, then asks for
    /// nothing to be added.
    /// </summary>
    public int MaxFillUp(int amount, DamageType? armorType) =>
        armorType is { } type && !MatchesDamageType(type) ? 0 : MaxFillUp(amount);

    /// <returns>The amount added.</returns>
    public int FillUp(int amount, DamageType? armorType) => FillUp(MaxFillUp(amount, armorType));

    public override string ToString() =>
        $"[Armor Initial:{InitialValue} Maximum:{CurrentMaximumValue} Remaining:{RemainingValue}]";
}

/// <summary>
/// A fill-up stat that also remembers whose side it is on and where it came from.
/// </summary>
public sealed class ShieldComponent : FillUpStatComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(ShieldComponent)];

    /// <summary>Whether the shield comes from the unit's own side. An enemy's shield keeps new effects from the unit.</summary>
    public bool Friendly;

    public EntityId? CreatedByEntity;
    public AbilityOrEffect? Source;

    /// <summary>
    /// Only the remaining value decides; the creator and source may still be set when the shield is
    /// used up.
    /// </summary>
    public bool HasShield => RemainingValue > 0;
    /// <summary>
    /// Friendly is false by default, so whoever grants a shield from the unit's own side must set
    /// it, or the shield counts as an enemy's.
    /// </summary>
    public bool HasEnemyShield => RemainingValue > 0 && !Friendly;

    public override ComponentId GetComponentId() => ComponentId;

    public override string ToString() =>
        $"[Shield Initial:{InitialValue} Maximum:{CurrentMaximumValue} Remaining:{RemainingValue} Friendly:{Friendly} CreatedByEntity:{CreatedByEntity}]";
}

/// <summary>
/// Not a stat but a list of weapon profiles. It starts empty, so it can be searched before
/// Initialize is called.
/// </summary>
public sealed class WeaponsComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(WeaponsComponent)];

    public IReadOnlyList<WeaponProfile> Weapons { get; set; } = [];

    public override ComponentId GetComponentId() => ComponentId;

    /// <summary>
    /// Keeps the caller's list itself, so later changes to that list show up here. Copy, in
    /// contrast, builds a new list.
    /// </summary>
    public void Initialize(List<WeaponProfile> weapons) => Weapons = weapons;

    public bool HasRangedWeapon(int? minRange = null)
    {
        // The limit is inclusive: with a minimum of 3, a ranged weapon of range 3 passes and one
        // of range 2 does not. A comparison with null is false, so without a minimum the negation
        // lets every ranged weapon pass; writing it as >= would reject them all.
        for (var i = 0; i < Weapons.Count; i++)
            if (Weapons[i].IsRanged && !(Weapons[i].Range < minRange))
                return true;
        return false;
    }

    /// <summary>
    /// The new list holds the same profiles in the same order, so replacing an entry in one list
    /// leaves the other alone.
    /// </summary>
    public override IComponent Copy() => new WeaponsComponent { Weapons = [.. Weapons] };

    public override string ToString() => $"[Weapons {Weapons.ToStringIncludingContent()}]";
}
