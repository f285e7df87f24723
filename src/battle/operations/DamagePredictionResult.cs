using KalnCore;

namespace KalnBattle;

/// <summary>What one outcome does to health, to armour, and what the shield takes.</summary>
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

/// <param name="Probability">In percent of all outcomes.</param>
public record struct DamagePredictionScenario(int Probability, DamagePredictionDamage Damage)
{
    public int Probability = Probability;
    public DamagePredictionDamage Damage = Damage;

    /// <summary>Adds the damage; the probability stays.</summary>
    public void Add(DamagePredictionScenario other) => Damage.Add(other.Damage);
}

/// <summary>What an attack of one or more hits would do to one defender. Copies share the lists.</summary>
public struct DamagePredictionResult
{
    /// <summary>What the defender has before the attack, less what earlier hits of it take at least.</summary>
    public int CurrentHealth;

    /// <inheritdoc cref="CurrentHealth"/>
    public int CurrentArmor;

    /// <summary>What the defender has before the attack, less what earlier hits of it take at most.</summary>
    public int CurrentShield;

    public DamageType DamageType;
    public DamageProfile DamageProfile;

    /// <summary>Nothing is blocked.</summary>
    public DamagePredictionScenario DefaultScenario;

    /// <summary>One for each chance of the defender to block, in their order.</summary>
    public List<DamagePredictionScenario> BlockScenarios;

    /// <summary>For each ability or effect that raised the damage, the entities it comes from.</summary>
    public OrderedDictionary<AbilityOrEffect, List<IEntity>> ExtraDamageEntities;

    /// <summary>Without a block, and no more than the defender has.</summary>
    public MinMaxDamage AccurateHealthDamage;

    /// <inheritdoc cref="AccurateHealthDamage"/>
    public MinMaxDamage AccurateArmorDamage;

    /// <inheritdoc cref="AccurateHealthDamage"/>
    public MinMaxDamage AccurateShieldDamage;

    /// <summary>All that reaches shield, armour and health. A hit draws its damage from it.</summary>
    public MinMaxDamage TotalDamage;

    /// <summary>What shaped the damage, for display: the attacker's bonuses, then the defender's.</summary>
    public List<DamageBonus> Modifiers;

    /// <summary>The base damage of each hit.</summary>
    public List<int> IndividualHitDamage;

    /// <summary>The defender's health cannot fall as far as the damage would take it.</summary>
    public bool LimitedByMinHp;

    public bool MightCrit;
    public bool ForceOverkill;
    public bool PreventOverkill;

    /// <summary>None where the battle knows no overkill.</summary>
    public int? OverkillDmgPctOfHealth;

    public int AppliedHits;

    /// <summary>What happens when the first block succeeds.</summary>
    public readonly DamagePredictionScenario DefaultBlockScenario => GetBlockScenarioOrDefault(0);

    public readonly MinMaxDamage HealthDamage => DefaultScenario.Damage.HealthDamage;
    public readonly MinMaxDamage ArmorDamage => DefaultScenario.Damage.ArmorDamage;
    public readonly MinMaxDamage ShieldDamage => DefaultScenario.Damage.ShieldDamage;
    public readonly MinMaxDamage HealthDamageWithBlock => DefaultBlockScenario.Damage.HealthDamage;
    public readonly MinMaxDamage ArmorDamageWithBlock => DefaultBlockScenario.Damage.ArmorDamage;
    public readonly MinMaxDamage ShieldDamageWithBlock => DefaultBlockScenario.Damage.ShieldDamage;

    public readonly bool MightBeKill => HealthDamage.Max >= CurrentHealth;
    public readonly bool WillBeKill => HealthDamageWithBlock.Min >= CurrentHealth;

    /// <summary>For each hit, in percent, where nothing but a block could save the defender; 0 where none can, and where the attack may not kill anyway.</summary>
    public readonly int SavingBlockChance => !WillBeKill && HealthDamage.Min >= CurrentHealth ? DefaultBlockScenario.Probability : 0;

    public readonly DamagePredictionScenario GetBlockScenarioOrDefault(int index) =>
        BlockScenarios != null && index >= 0 && index < BlockScenarios.Count ? BlockScenarios[index] : DefaultScenario;

    public readonly bool MightBeOverkill() => IsOverkill(HealthDamage.Max, MightCrit);

    public readonly bool WillBeOverkill() => IsOverkill(HealthDamageWithBlock.Min, false);

    /// <summary>The least damage to shield and health, weighted by the probability of each outcome.</summary>
    public readonly Fix64 CalculateProbabilisticDamageMin() => CalculateProbabilisticDamagePart(false);

    /// <summary>The greatest damage to shield and health, weighted by the probability of each outcome.</summary>
    public readonly Fix64 CalculateProbabilisticDamageMax() => CalculateProbabilisticDamagePart(true);

    /// <summary>The middle of both, a whole number, and no more than the defender has.</summary>
    public readonly Fix64 CalculateProbabilisticDamage() => Fix64.Min(
        (Fix64)CurrentHealth + CurrentShield,
        Fix64.Round((CalculateProbabilisticDamageMin() + CalculateProbabilisticDamageMax()) / 2));

    /// <summary>
    /// Adds further hits of the same attack. All that describes the defender and the attack stays, and so do the lists
    /// that a copy may share.
    /// </summary>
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
