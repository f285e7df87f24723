using KalnCore;

namespace KalnBattle;

/// <summary>The effect of one outcome on health, armour and shield.</summary>
public record struct DamagePredictionDamage(MinMaxDamage HealthDamage, MinMaxDamage ArmorDamage, MinMaxDamage ShieldDamage)
{
    public MinMaxDamage HealthDamage = HealthDamage;
    public MinMaxDamage ArmorDamage = ArmorDamage;
    public MinMaxDamage ShieldDamage = ShieldDamage;

    public void Add(DamagePredictionDamage other)
    {
        HealthDamage.Add(other.HealthDamage);
        ArmorDamage.Add(other.ArmorDamage);
        ShieldDamage.Add(other.ShieldDamage);
    }
}

/// <param name="Probability">The share of all outcomes, in percent.</param>
public record struct DamagePredictionScenario(int Probability, DamagePredictionDamage Damage)
{
    public int Probability = Probability;
    public DamagePredictionDamage Damage = Damage;

    /// <summary>Adds the damage; the probability stays.</summary>
    public void Add(DamagePredictionScenario other) => Damage.Add(other.Damage);
}

/// <summary>The predicted effect of an attack, with one or more hits, on one defender. Copies share the lists.</summary>
public struct DamagePredictionResult
{
    /// <summary>The defender's health before the attack, less the minimum damage of earlier hits.</summary>
    public int CurrentHealth;

    /// <inheritdoc cref="CurrentHealth"/>
    public int CurrentArmor;

    /// <summary>The defender's shield before the attack, less the maximum damage of earlier hits.</summary>
    public int CurrentShield;

    public DamageType DamageType;
    public DamageProfile DamageProfile;

    /// <summary>The outcome when no block succeeds.</summary>
    public DamagePredictionScenario DefaultScenario;

    /// <summary>The outcomes when a block succeeds, one for each of the defender's chances to block, in their order.</summary>
    public List<DamagePredictionScenario> BlockScenarios;

    /// <summary>For each ability or effect that raised the damage, the entities it comes from.</summary>
    public OrderedDictionary<AbilityOrEffect, List<IEntity>> ExtraDamageEntities;

    /// <summary>The health damage without a block, at most the defender's health.</summary>
    public MinMaxDamage AccurateHealthDamage;

    /// <inheritdoc cref="AccurateHealthDamage"/>
    public MinMaxDamage AccurateArmorDamage;

    /// <inheritdoc cref="AccurateHealthDamage"/>
    public MinMaxDamage AccurateShieldDamage;

    /// <summary>The whole damage to shield, armour and health. The damage of a hit is drawn from this range.</summary>
    public MinMaxDamage TotalDamage;

    /// <summary>The bonuses that changed the damage, for display: the attacker's, then the defender's.</summary>
    public List<DamageBonus> Modifiers;

    /// <summary>The base damage of each hit.</summary>
    public List<int> IndividualHitDamage;

    /// <summary>Whether the defender's minimum health limits the damage.</summary>
    public bool LimitedByMinHp;

    public bool MightCrit;
    public bool ForceOverkill;
    public bool PreventOverkill;

    /// <summary>The overkill threshold; null in battles without overkill.</summary>
    public int? OverkillDmgPctOfHealth;

    public int AppliedHits;

    /// <summary>The outcome when the first block succeeds.</summary>
    public readonly DamagePredictionScenario DefaultBlockScenario => GetBlockScenarioOrDefault(0);

    public readonly MinMaxDamage HealthDamage => DefaultScenario.Damage.HealthDamage;
    public readonly MinMaxDamage ArmorDamage => DefaultScenario.Damage.ArmorDamage;
    public readonly MinMaxDamage ShieldDamage => DefaultScenario.Damage.ShieldDamage;
    public readonly MinMaxDamage HealthDamageWithBlock => DefaultBlockScenario.Damage.HealthDamage;
    public readonly MinMaxDamage ArmorDamageWithBlock => DefaultBlockScenario.Damage.ArmorDamage;
    public readonly MinMaxDamage ShieldDamageWithBlock => DefaultBlockScenario.Damage.ShieldDamage;

    public readonly bool MightBeKill => HealthDamage.Max >= CurrentHealth;
    public readonly bool WillBeKill => HealthDamageWithBlock.Min >= CurrentHealth;

    /// <summary>The chance of a block, in percent, when only a block can save the defender; 0 when nothing can, or when the attack may fail to kill anyway.</summary>
    public readonly int SavingBlockChance => !WillBeKill && HealthDamage.Min >= CurrentHealth ? DefaultBlockScenario.Probability : 0;

    public readonly DamagePredictionScenario GetBlockScenarioOrDefault(int index) =>
        BlockScenarios != null && index >= 0 && index < BlockScenarios.Count ? BlockScenarios[index] : DefaultScenario;

    public readonly bool MightBeOverkill() => IsOverkill(HealthDamage.Max, MightCrit);

    public readonly bool WillBeOverkill() => IsOverkill(HealthDamageWithBlock.Min, false);

    /// <summary>The minimum damage to shield and health, averaged over all outcomes by their probability.</summary>
    public readonly Fix64 CalculateProbabilisticDamageMin() => CalculateProbabilisticDamagePart(false);

    /// <summary>The maximum damage to shield and health, averaged over all outcomes by their probability.</summary>
    public readonly Fix64 CalculateProbabilisticDamageMax() => CalculateProbabilisticDamagePart(true);

    /// <summary>The rounded middle of the average minimum and maximum, at most the defender's health and shield.</summary>
    public readonly Fix64 CalculateProbabilisticDamage() => Fix64.Min(
        (Fix64)CurrentHealth + CurrentShield,
        Fix64.Round((CalculateProbabilisticDamageMin() + CalculateProbabilisticDamageMax()) / 2));

    /// <summary>Adds further hits of the same attack. The fields that describe the defender and the attack stay, and so do lists that a copy may share.</summary>
    public void Add(DamagePredictionResult other)
    {
        TotalDamage.Add(other.TotalDamage);
        AccurateHealthDamage.Add(other.AccurateHealthDamage);
        AccurateArmorDamage.Add(other.AccurateArmorDamage);
        AccurateShieldDamage.Add(other.AccurateShieldDamage);
        AppliedHits += other.AppliedHits;
        DefaultScenario.Add(other.DefaultScenario);
        if (other.IndividualHitDamage != null) IndividualHitDamage = [.. IndividualHitDamage ?? [], .. other.IndividualHitDamage];

        int count = Math.Max(BlockScenarios?.Count ?? 0, other.BlockScenarios?.Count ?? 0);
        if (count < 1) return;
        BlockScenarios = [.. BlockScenarios ?? []];
        for (int i = 0; i < count; i++)
        {
            var scenario = GetBlockScenarioOrDefault(i);
            var further = other.GetBlockScenarioOrDefault(i);
            scenario.Probability = Math.Min(scenario.Probability, further.Probability);
            scenario.Add(further);
            if (i < BlockScenarios.Count) BlockScenarios[i] = scenario;
            else BlockScenarios.Add(scenario);
        }
    }

    private readonly bool IsOverkill(int healthDamage, bool isCritical) => DamagePrediction.IsOverkill(
        CurrentHealth, healthDamage, isCritical, ForceOverkill, PreventOverkill, OverkillDmgPctOfHealth.HasValue, OverkillDmgPctOfHealth ?? 0, null);

    private readonly Fix64 CalculateProbabilisticDamagePart(bool max)
    {
        var sum = Part(DefaultScenario, max);
        if (BlockScenarios != null)
            foreach (var scenario in BlockScenarios)
                sum += Part(scenario, max);
        return sum;
    }

    private readonly Fix64 Part(in DamagePredictionScenario scenario, bool max)
    {
        var (health, _, shield) = scenario.Damage;
        int shieldDamage = Math.Min(CurrentShield, max ? shield.Max : shield.Min);
        return Fix64.RoundToHundredths(scenario.Probability.PctClamped()) * ((Fix64)shieldDamage + (max ? health.Max : health.Min));
    }
}
