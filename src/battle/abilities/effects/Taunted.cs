namespace KalnBattle;

/// <summary>The owner can't move, and can only attack the bonded unit. The effect ends when the two are no longer adjacent.</summary>
public sealed class TauntedEffect() : ABondEffect(unitEffectType: UnitEffectType.Negative)
{
    protected override int? Range => 1;
    public override bool KeepOnChangeOwner => false;
    protected override bool CanBeImmuneTo => true;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        if (!effect.HasComponent<BondComponent>()) return;
        var taunter = BondedEntityId(effect);
        var builder = AddEffectBehaviour.DefaultBondEffectBuilder(GetAbilityStateReference(effect), taunter);
        AddSubEffectWithSameTurns(effect, target, builder, EffectType.Taunted_BlockMovement);
        AddSubEffectWithSameTurns(effect, target, builder, EffectType.Taunted_CantUseAbility);
        AddSubEffectWithSameTurns(effect, target, builder, EffectType.Taunted_RefreshUnitTurnFinished);
        target.GetComponent<AttackComponent>().OnlyTargets = [taunter];
    }

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => target.GetComponent<AttackComponent>().OnlyTargets = [];
}

/// <summary>Checks, when a taunt ends, whether the unit that it held can still act this turn.</summary>
public sealed class Taunted_RefreshUnitTurnFinishedEffect() : ABondEffect(unitEffectType: UnitEffectType.Negative)
{
    protected override int? Range => 1;

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => OperationProcessor.VerifyAndRefreshUnitTurnFinished(target);
}
