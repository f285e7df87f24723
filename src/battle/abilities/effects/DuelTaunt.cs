namespace KalnBattle;

/// <summary>A duel: owner and opponent may only attack each other. The opponent deals more damage and takes less.</summary>
public class DuelTauntEffect(ActiveAbilityType ability, EffectType extraDamage, EffectType damageReduction) : ABondEffect(ability, UnitEffectType.Negative)
{
    protected override bool Adjacent => true;
    public override bool KeepOnChangeOwner => false;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect)
    {
        var opponentId = BondedEntityId(effect);
        if (State.Get(opponentId) is not { } opponent) return;
        var abilityState = GetAbilityStateReference(effect);
        var toOwner = AddEffectBehaviour.DefaultBondEffectBuilder(abilityState, target.Id);
        AddSubEffectWithSameTurns(effect, target, AddEffectBehaviour.DefaultBondEffectBuilder(abilityState, opponentId), EffectType.Taunted_OnlySpecificTargets);
        BindOpponent(effect, opponent, toOwner);
        AddSubEffectWithSameTurns(effect, opponent, toOwner, extraDamage);
        AddSubEffectWithSameTurns(effect, opponent, toOwner, damageReduction);
    }

    /// <summary>Binds the opponent to the duel. The bond is a separate effect, not a part of the duel, so it lasts until the opponent's own turns are over.</summary>
    protected virtual void BindOpponent(IEntity effect, IEntity opponent, EffectBuilder toOwner) => AddEffectWithSameTurns(effect, opponent, toOwner, EffectType.Taunted_OnlySpecificTargets);
}
