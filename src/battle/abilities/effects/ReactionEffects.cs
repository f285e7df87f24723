namespace KalnBattle;

/// <summary>Strikes back, once in each enemy turn, when an enemy has dealt damage in melee.</summary>
public abstract class Kaln_MeleeCounterAttackEffect(AbilityOrEffect? sourceAbility = null)
    : PlayerTurnEffect(TurnsEnabled.Enemy, ActivationFrequency.OncePerTurn, sourceAbility)
{
    /// <summary>Strikes before the enemy's normal attack.</summary>
    protected virtual bool IsPreAttack => false;

    protected abstract AbilityBehaviour GetAttackBehaviour(IEntity effect);
    protected abstract IAmountFormula GetDamage(IEntity effect);
    protected abstract TargetsSelector GetCounterAttackTargets();

    /// <summary>Whoever is knocked against something is hurt by no ability.</summary>
    private AbilityTrigger FromAbility => DSL.Is(entities => entities.CurrentAbilityOrEffect != null);

    /// <summary>What else must hold.</summary>
    protected abstract AbilityTrigger GetCustomTargetTrigger();

    public override TargetsSelector TargetExecuteFor() => GetCounterAttackTargets();

    protected override AbilityTrigger ReactsWhen =>
        (IsPreAttack ? DSL.On(EventTriggerType.PreUnitAbility) & DSL.IsNormalAttack() : DSL.On(EventTriggerType.PostDamageTaken))
        & DSL.OwnerIsTarget & FromAbility & DSL.IsMeleeAttack() & DSL.OwnerIsAlive() & GetCustomTargetTrigger() & DSL.AreEnemies(DSL.Caster, DSL.Owner)
        & DSL.IsAlive(DSL.Caster);

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetAttackBehaviour(effect) & DSL.DeactivateEffect(effect);

    protected AbilityBehaviour AttackDamage(IEntity effect) =>
        DSL.AttackWithAttackDamage(DSL.Owner, GetCounterAttackTargets(), GetDamage(effect), EffectType);

    protected IAmountFormula GetSimpleDamage(IEntity effect) =>
        DSL.Direct(Config.GetVariableForLevel(AbilityVariableType.dmg, GetAbilityState(effect)));
}

/// <summary>Strikes all enemies around, if the attacker is one of them.</summary>
public sealed class BirdClawMeleeCounterAttackEffect() : Kaln_MeleeCounterAttackEffect(TriggeredAbilityType.BirdClaw)
{
    protected override AbilityBehaviour GetAttackBehaviour(IEntity effect) => AttackDamage(effect);
    protected override IAmountFormula GetDamage(IEntity effect) => GetSimpleDamage(effect);
    protected override TargetsSelector GetCounterAttackTargets() => DSL.Enemies(DSL.Owner, DSL.AdjacentUnits(DSL.Owner, unique: true));
    protected override AbilityTrigger GetCustomTargetTrigger() => DSL.IsAdjacent(DSL.Caster, DSL.Owner);
}

/// <summary>Shocks the attacker.</summary>
public sealed class ElectrifiedMeleeCounterAttackEffect() : Kaln_MeleeCounterAttackEffect(TriggeredAbilityType.Electrified)
{
    protected override AbilityBehaviour GetAttackBehaviour(IEntity effect) =>
        DSL.AttackWithAbilityDamage(DSL.Owner, GetCounterAttackTargets(), GetDamage(effect), EffectType, DamageType.Magical);

    protected override IAmountFormula GetDamage(IEntity effect) => GetMinMaxDamage(effect, isPrediction: false);
    protected override TargetsSelector GetCounterAttackTargets() => DSL.Caster;
    protected override AbilityTrigger GetCustomTargetTrigger() => DSL.Yes;
}

/// <summary>
/// Shoots at an enemy that ends a move in range, once in each turn of the other side. The owner must not have used its ability in its own turn.
/// </summary>
public abstract class RangedAutoAttackEffect(TriggeredAbilityType baseAbility) : BaseEffect(baseAbility, hasAutomaticActivation: false)
{
    public override int Priority => 100;
    public override AbilityAttackType AbilityAttackType => AbilityAttackType.DirectTargetAttack;

    /// <summary>What else must hold for a shot.</summary>
    protected virtual AbilityTrigger AdditionalTriggers() => DSL.Yes;

    /// <summary>What else must hold for being ready to shoot.</summary>
    protected virtual AbilityTrigger AdditionalActivateTrigger() => DSL.Yes;

    protected virtual AbilityBehaviour GetAttackBehaviour(IEntity effect) =>
        DSL.AttackWithAttackDamage(DSL.Owner, DSL.Target, GetAutoAttackDamage(effect), EffectType);

    protected abstract IAmountFormula GetAutoAttackDamage(IEntity effect);

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType switch
        {
            EventTriggerType.AttackDamageAttack => React(DSL.OwnerIsActor, DSL.DeactivateEffect(effect)),
            EventTriggerType.TurnStart_EffectActivation =>
            [
                DSL.Triggered(
                    !DSL.IsOwnersTurn()
                    & (DSL.HasEffect(DSL.Owner, EffectType.IgnoreUsedAbilityInOverwatch) | !DSL.HasFlag(DSL.Owner, UnitFlag.ActiveAbilityUsed))
                    & AdditionalActivateTrigger(),
                    DSL.ActivateEffect(effect)),
                DSL.Triggered(DSL.IsOwnersTurn(), DSL.DeactivateEffect(effect)),
            ],
            _ => null,
        };

    protected override AbilityTrigger ReactsWhen =>
        DSL.On(EventTriggerType.UnitAfterMove) & !DSL.AreFriends(DSL.Owner, DSL.Target) & DSL.IsInAttackRange(DSL.Owner, DSL.Target) & AdditionalTriggers();

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.DeactivateEffect(effect) & GetAttackBehaviour(effect);
}

public sealed class GuardAttackEffect() : RangedAutoAttackEffect(TriggeredAbilityType.Guard)
{
    protected override IAmountFormula GetAutoAttackDamage(IEntity effect) =>
        DSL.Direct(Config.GetVariableForLevel(AbilityVariableType.dmg, GetAbilityState(effect)));
}

/// <summary>May bring a unit that is about to die back to life, until it has done so once in a turn.</summary>
public abstract class ReviveEffect(TurnsEnabled turnsEnabled, AbilityOrEffect? sourceAbility = null)
    : PlayerTurnEffect(turnsEnabled, ActivationFrequency.OncePerTurn, sourceAbility)
{
    protected virtual bool ReviveOnOverkill => false;
    protected virtual HealType HealType => HealType.NonMechanical;

    /// <summary>Which dying units, the target here, it cares for.</summary>
    protected abstract AbilityTrigger CreateTargetFilter();

    /// <summary>In percent.</summary>
    protected abstract int GetReviveChance();

    protected abstract int GetReviveHP(AbilityState abilityState);

    protected override AbilityTrigger ReactsWhen =>
        DSL.OnPreDeath(ReviveOnOverkill, triggerOnSteppable: false) & DSL.OwnerIsAlive() & DSL.CanBeRevived(DSL.Target, HealType) & CreateTargetFilter();

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities)
    {
        var health = DSL.Min(DSL.Direct(GetReviveHP(abilityState)), DSL.StatAmount(DSL.Target, StatType.Health, StatPart.Initial, selectionType: UnitSelectionType.Any));
        return DSL.Maybe(
            _ => DSL.Revive(DSL.Owner, DSL.Target, health, HealType.NonMechanical, EffectType) & DSL.DeactivateEffect(effect), DSL.Target, GetReviveChance());
    }
}
