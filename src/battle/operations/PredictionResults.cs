namespace KalnBattle;

public record struct HealPredictionResult(int CurrentHealth, int TotalHeal);

public record struct RepairPredictionResult(int CurrentHealth, int CurrentArmor, int TotalHeal, int TotalArmorRepair);

public record struct ArmorRestorePredictionResult(int CurrentArmor, int TotalArmorRepair);

public record struct MachineHitInfo(bool IsDestroyed, bool IsDamaged);

/// <param name="RemainingTargetStatAmountChange">Negative: what is taken from the target.</param>
public record struct StealPredictionResult(
    int CurrentRemainingTargetStatAmount, int RemainingTargetStatAmountChange, StatDistributionPredictionResult DistributionPredictionResult);

/// <summary>How an amount is handed out.</summary>
/// <param name="LeftoverStatAmount">What nobody could take.</param>
public record struct StatDistributionPredictionResult(
    OrderedDictionary<IEntity, StatChangePredictionResult> DistributionPredictionResults, int LeftoverStatAmount)
{
    /// <summary>Adds what each entity gets in the other distribution. What is left over stays.</summary>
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

/// <param name="CurrentRemaining">Before the change, as the maximum.</param>
public record struct StatChangePredictionResult(int CurrentRemaining, int CurrentMaximum, int TotalChangeRemaining, int TotalChangeMaximum)
{
    public void Combine(StatChangePredictionResult other)
    {
        TotalChangeRemaining += other.TotalChangeRemaining;
        TotalChangeMaximum += other.TotalChangeMaximum;
    }
}
