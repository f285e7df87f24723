namespace KalnBattle;

public record struct HealPredictionResult(int CurrentHealth, int TotalHeal);

public record struct RepairPredictionResult(int CurrentHealth, int CurrentArmor, int TotalHeal, int TotalArmorRepair);

public record struct ArmorRestorePredictionResult(int CurrentArmor, int TotalArmorRepair);

public record struct MachineHitInfo(bool IsDestroyed, bool IsDamaged);

/// <param name="RemainingTargetStatAmountChange">The amount taken from the target, as a negative number.</param>
public record struct StealPredictionResult(
    int CurrentRemainingTargetStatAmount, int RemainingTargetStatAmountChange, StatDistributionPredictionResult DistributionPredictionResult);

/// <summary>How an amount is distributed.</summary>
/// <param name="LeftoverStatAmount">The amount that no unit could take.</param>
public record struct StatDistributionPredictionResult(
    OrderedDictionary<IEntity, StatChangePredictionResult> DistributionPredictionResults, int LeftoverStatAmount)
{
    /// <summary>Adds the changes of another distribution. The leftover amount stays.</summary>
    public readonly void Combine(StatDistributionPredictionResult other)
    {
        foreach (var (entity, change) in other.DistributionPredictionResults)
        {
            if (DistributionPredictionResults.TryGetValue(entity, out var sum))
            {
                sum.Combine(change);
                DistributionPredictionResults[entity] = sum;
            }
            else
            {
                DistributionPredictionResults.Add(entity, change);
            }
        }
    }
}

/// <param name="CurrentRemaining">The value before the change, like the maximum.</param>
public record struct StatChangePredictionResult(int CurrentRemaining, int CurrentMaximum, int TotalChangeRemaining, int TotalChangeMaximum)
{
    public void Combine(StatChangePredictionResult other)
    {
        TotalChangeRemaining += other.TotalChangeRemaining;
        TotalChangeMaximum += other.TotalChangeMaximum;
    }
}
