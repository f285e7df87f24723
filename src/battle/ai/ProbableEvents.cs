using KalnCore;

namespace KalnBattle.AI;

/// <summary>Damage that a use of an ability may deal.</summary>
/// <param name="weight">An extra factor for the utility of the damage.</param>
public readonly struct ProbableDamageEvent(IEntity target, DamagePredictionResult damagePrediction, Fix64? probability = null, Fix64? weight = null)
{
    public readonly IEntity Target = target;
    public readonly DamagePredictionResult DamagePrediction = damagePrediction;
    public readonly Fix64 Probability = probability ?? Fix64.One;
    public readonly Fix64 Weight = weight ?? Fix64.One;
}

/// <summary>Health that a use of an ability may restore.</summary>
public readonly struct ProbableHealEvent(IEntity target, HealPredictionResult healPrediction, Fix64? probability = null)
{
    public readonly IEntity Target = target;
    public readonly HealPredictionResult HealPrediction = healPrediction;
    public readonly Fix64 Probability = probability ?? Fix64.One;
}

/// <summary>An effect that a use of an ability may add.</summary>
public readonly struct ProbableEffectEvent(IEntity target, EffectType effectType, Fix64? probability = null)
{
    public readonly IEntity Target = target;
    public readonly EffectType EffectType = effectType;
    public readonly Fix64 Probability = probability ?? Fix64.One;
}
