/*
 * Adds up the repair bonuses of active effects for a caster at a given position, which may differ
 * from where it stands now. Init has to run first, because both fields are null until then.
 */
namespace KalnBattle;

/// <summary>Adds up the bonuses that effects give to a repair.</summary>
public sealed class RepairCalculations : BaseCalculations, IRepairCalculations
{
    private IMatchState _state = null!;
    private IEffectsQuery _effectsQuery = null!;

    public void Init(IMatchState state, IEffectsQuery effectsQuery) => (_state, _effectsQuery) = (state, effectsQuery);

    public RepairModifier CalculateRepairModifierForPrediction(IEntity caster, IEntity target, UnitPosition casterPosition)
    {
        var entities = new AbilityEntities(
            caster: caster, actor: caster, target: target, casterTile: casterPosition.MainTile, casterTiles: casterPosition.Tiles);
        var modifier = RepairModifier.Empty();
        using var effects = EffectOnTarget.FindActive(_state, _effectsQuery, BaseEffect.Hooks.CreateEffectHealBonus);
        // One entities value serves the whole loop, so Owner and Effect must be set before
        // RepairBonus reads them. A null bonus adds nothing.
        foreach (var (effect, action, owner) in effects)
        {
            (entities.Owner, entities.Effect) = (owner, effect);
            if (action.RepairBonus(entities) is { } bonus) modifier.Add(bonus, GetFloatMultiplierFromPercentage(bonus.Multiplier));
        }
        return modifier;
    }
}
