/*
 * Changes the stats of units, or the numbers of their active ability, by position, wounds and past
 * events. The first group only narrows Targets or ActiveWhen and leaves the change itself to
 * StaticStatModifierEffect. The others do their own work: ApplyInternal adds a modification,
 * UpdateInternal handles a repeated addition, and RevertInternal takes back what was added. Stats
 * go through ChangeStat, ability numbers through OperationProcessor, where a number is initialised
 * before anything is added to it.
 */
namespace KalnBattle;

// Units whose stats depend on where they stand and on what has happened to them.

// Only while something holds. Whoever adds one says which stat, and by how much.

public sealed class CouchedLanceExtraDamageEffect : StaticStatModifierEffect
{
    /// <summary>
    /// The inner selector keeps the owner only if it has moved, the outer one only if its turn is
    /// not finished. If either fails, the selection is empty and nobody gets the bonus.
    /// </summary>
    protected override TargetsSelector Targets => DSL.UnitsWithoutFlag(DSL.UnitsWithFlag(DSL.Owner, UnitFlag.Moved), UnitFlag.TurnFinished);
}

public sealed class FiringPositionExtraDamageEffect() : StaticStatModifierEffect(TriggeredAbilityType.Kaln_FiringPosition)
{
    /// <summary>
    /// The mirror image of CouchedLanceExtraDamageEffect: the owner must not have moved. The two
    /// conditions exclude each other, so a unit with both effects has one bonus at most.
    /// </summary>
    protected override TargetsSelector Targets => DSL.UnitsWithoutFlag(DSL.UnitsWithoutFlag(DSL.Owner, UnitFlag.Moved), UnitFlag.TurnFinished);
}

/// <summary>While the owner stands on a tile with another effect.</summary>
public abstract class GroundStatEffect(EffectType ground) : StaticStatModifierEffect
{
    /// <summary>
    /// Goes from the owner to its tiles, keeps those with the ground effect, and goes back to the
    /// units on them. The result is the owner or nothing; unique keeps an owner on several such
    /// tiles from being selected more than once.
    /// </summary>
    protected override TargetsSelector Targets => DSL.Units(DSL.EntitiesWithEffects(DSL.Tiles(DSL.Owner), [ground]), unique: true);
}

public sealed class DesertStriderExtraMovementEffect() : GroundStatEffect(EffectType.DryBush_DefenseBonus);

public sealed class Whiteout_ExtraBlockChanceEffect() : GroundStatEffect(EffectType.Ice);

public sealed class Whiteout_ExtraBlockDamageEffect() : GroundStatEffect(EffectType.Ice);

public abstract class WoundedStatEffect : StaticStatModifierEffect
{
    protected override TargetsSelector Targets => OwnerIfWounded(DSL);

    /// <summary>
    /// Strictly more than zero, so 29 of 30 health counts and 30 of 30 does not.
    /// FireRageSetOnFireEffect uses the same selector, which keeps all the fire rage effects tied
    /// to one idea of being wounded.
    /// </summary>
    internal static TargetsSelector OwnerIfWounded(DSLFactory dsl) =>
        dsl.UnitsWithStatBiggerThan(dsl.Owner, StatType.Health, StatPart.Missing, dsl.Zero);
}

public sealed class FireRageExtraDmgEffect : WoundedStatEffect;

public sealed class FireRageExtraMovementEffect : WoundedStatEffect;

public sealed class HawkEyeExtraDmgEffect : StaticStatModifierEffect
{
    /// <summary>
    /// Selects the ranged friends next to the owner, so the owner carries the effect and others
    /// profit from it.
    /// </summary>
    protected override TargetsSelector Targets => DSL.UnitsWithTrait(AdjacentFriends, UnitTrait.Ranged);
}

public sealed class HawkEyeExtraRangeEffect : StaticStatModifierEffect
{
    protected override TargetsSelector Targets => DSL.UnitsWithTrait(AdjacentFriends, UnitTrait.Ranged);
}

public sealed class RighteousFurySurroundedExtraDamageEffect() : StaticStatModifierEffect(TriggeredAbilityType.RighteousFury)
{
    /// <summary>
    /// The selector of enemies is compared as a number, its count. With minAdjacentEnemies at 3,
    /// two enemies give nothing and three switch the bonus on; a fourth does not raise it.
    /// </summary>
    protected override AbilityTrigger ActiveWhen =>
        DSL.AmountIsEqualOrGreater(DSL.AdjacentEnemies(DSL.Owner, unique: true), Constant(Const.minAdjacentEnemies));
}

public sealed class KillCommandExtraDmgEffect : StaticStatModifierEffect;

public sealed class MegaShooterMisfire_ExtraDmg_Effect : StaticStatModifierEffect;

// Stats by rules of their own

/// <summary>Takes the place of half the unit's attack.</summary>
public sealed class BattleTinkererExtraDmgEffect() : AMutantStatModifierEffect(TriggeredAbilityType.BattleTinkerer)
{
    protected override StatType GetStatModificationStat(IEntity owner, IEntity target, IEntity effect) => StatType.Attack;
    protected override bool GetIsStatModificationHidden(IEntity owner, IEntity target, IEntity effect) => false;

    /// <summary>
    /// Adds extraDmg and takes away half the current attack, where integer division drops the
    /// fraction: attack 25 and extraDmg 20 give 20 - 12 = 8, so the unit ends at 33. The result is
    /// negative if extraDmg is less than that half.
    /// </summary>
    protected override int GetStatModificationAmount(IEntity owner, IEntity target, IEntity effect) =>
        Config.GetVariableForLevel(Var.extraDmg, GetAbilityState(effect)) - target.GetStat(StatType.Attack, StatPart.Current) / 2;
}

/// <summary>Grows each time that it is added, and never goes.</summary>
public sealed class HeroicRageExtraDamageEffect() : BaseEffect(TriggeredAbilityType.HeroicRage)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => ChangeStat(
        target, effect, new(StatType.Attack, StatPart.Modification), Config.GetVariableForLevel(Var.extraDmg, GetAbilityState(effect)),
        selectionType: UnitSelectionType.OnlyAliveAndTargetable);

    /// <summary>
    /// Applying again adds a further modification to the earlier ones: with extraDmg at 5, three
    /// additions give 15.
    /// </summary>
    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect) => ApplyInternal(owner, target, effect);
}

/// <summary>Changes stats until the owner has dealt damage with an attack.</summary>
public abstract class FirstAttackStatEffect(params StatType[] stats) : BaseEffect
{
    /// <summary>
    /// The amount is read from the owner, while the change goes to the target. It may be negative.
    /// </summary>
    protected abstract int GetModification(IEntity owner, StatType stat);

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        foreach (var stat in stats) Change(target, effect, new(stat, StatPart.Modification), GetModification(owner, stat));
    }

    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect) => ApplyInternal(owner, target, effect);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect)
    {
        // Walks the same list as ApplyInternal, so that each stat that was raised is also reset.
        foreach (var stat in stats) Change(target, effect, new(stat, StatPart.ResetModification), 0);
    }

    /// <summary>
    /// Waits for the damage of an attack, not for its start, so that the damage is still worked out
    /// with the changed stats.
    /// </summary>
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.AttackDamageAttack) & DSL.OwnerIsCaster;

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetRemoveEffectBehaviour(effect);

    private void Change(IEntity target, IEntity effect, Stat stat, int amount) =>
        ChangeStat(target, effect, stat, amount, selectionType: UnitSelectionType.OnlyAliveAndTargetable);
}

/// <summary>A shade strikes first with the strength of the unit that cast it.</summary>
public sealed class ShadeAttack_InitialStatEffect() : FirstAttackStatEffect(StatType.Attack, StatType.CriticalChance, StatType.CriticalDamage)
{
    /// <summary>
    /// A shade without a parent unit gets 0, which leaves its stats as they are.
    /// </summary>
    protected override int GetModification(IEntity owner, StatType stat) => owner.GetParentUnit(State)?.GetStat(stat, StatPart.Current) ?? 0;
}

/// <summary>Its own counts for nothing then.</summary>
public sealed class ShadeAttack_ResetInitialDmgEffect() : FirstAttackStatEffect(StatType.Attack)
{
    /// <summary>
    /// Cancels the shade's own starting attack, so that together with ShadeAttack_InitialStatEffect
    /// only the caster's counts: own attack 8 and the caster's 20 give 8 + 20 - 8 = 20.
    /// </summary>
    protected override int GetModification(IEntity owner, StatType stat) => -owner.GetStat(stat, StatPart.Initial);
}

/// <summary>A wounded owner sets fire to whom it attacks.</summary>
public sealed class FireRageSetOnFireEffect : BaseEffect
{
    public override int Priority => 1000;

    protected override TargetsSelector Targets => WoundedStatEffect.OwnerIfWounded(DSL);
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsActor;

    /// <summary>
    /// The fire is laid on the tiles of the target, not on the unit. It gets the state of the
    /// owner's FireRage ability, not of the attack that set it off.
    /// </summary>
    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.AddEffect(EffectType.Fire, DSL.AbilityState(DSL.Owner, TriggeredAbilityType.FireRage), DSL.TargetTiles);
}

// Numbers of the owner's active ability

/// <summary>Raises a number each time that it is added.</summary>
public abstract class ABirdWhispererEffect() : BaseEffect(TriggeredAbilityType.BirdWhisperer, UnitEffectType.Positive)
{
    protected abstract int GetModificationAmount(IEntity effect);
    protected abstract int? GetMaxAmount(IEntity effect);
    protected abstract AbilityVarOrConst GetModificationType();

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        // The number has to be initialised with its cap before the first amount is added, which
        // the call below does. Later additions reach UpdateInternal alone, so they keep the sum:
        // steps of 4 give 4, then 8.
        OperationProcessor.InitUnitActiveAbilityModification(target, GetModificationType(), GetMaxAmount(effect));
        UpdateInternal(owner, target, effect);
    }

    protected override void UpdateInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.AddUnitActiveAbilityModification(target, GetModificationType(), GetModificationAmount(effect));

    /// <summary>
    /// Initialises the number anew without a cap, which drops the sum gathered so far.
    /// </summary>
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.InitUnitActiveAbilityModification(target, GetModificationType(), null);
}

public sealed class BirdWhispererExtraDamageEffect : ABirdWhispererEffect
{
    /// <summary>
    /// The same key stands for two numbers: the step is read from the configuration of
    /// BirdWhisperer, while the number raised is the extraDmg of the target's active ability.
    /// </summary>
    protected override int GetModificationAmount(IEntity effect) => Config.GetVariableForLevel(Var.extraDmg, GetAbilityState(effect));
    protected override int? GetMaxAmount(IEntity effect) => Config.GetVariableForLevel(Var.maxDmg, GetAbilityState(effect));
    protected override AbilityVarOrConst GetModificationType() => Var.extraDmg;
}

public sealed class BirdWhispererExtraProjectilesEffect : ABirdWhispererEffect
{
    protected override int GetModificationAmount(IEntity effect) => Config.GetNumberConstant(Const.nrOfProjectiles);
    /// <summary>
    /// No cap, so each addition brings further projectiles.
    /// </summary>
    protected override int? GetMaxAmount(IEntity effect) => null;
    protected override AbilityVarOrConst GetModificationType() => Const.nrOfProjectiles;
}

/// <summary>The armour that hits cost the owner makes its ability stronger.</summary>
public sealed class IronbarkExtraAbilityDmgEffect() : BaseEffect(TriggeredAbilityType.Ironbark, UnitEffectType.Positive)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.InitUnitActiveAbilityModification(target, Var.extraDmg, null);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => ApplyInternal(owner, target, effect);

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType)
    {
        // The sum is changed right here, while the reactions are being collected, and null says
        // that no ability has to follow. Only hits on the owner count, and only if they carry an
        // armour loss: hits that cost 3 and 5 armour add 8 in all.
        if (triggerType == EventTriggerType.DamageTaken && entities.Target == entities.Owner && entities.ArmorDamage is { } lostArmor)
            OperationProcessor.AddUnitActiveAbilityModification(entities.Target, Var.extraDmg, lostArmor);
        return null;
    }
}
