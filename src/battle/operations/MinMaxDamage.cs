using KalnCore;

namespace KalnBattle;

/// <summary>A range of damage. Both ends stay at or below the cap, if there is one.</summary>
public record struct MinMaxDamage
{
    private int? _cap;
    public int Min;
    public int Max;

    public MinMaxDamage(int min, int max, int? cap = null)
    {
        (Min, Max, _cap) = (min, max, cap);
        ApplyCap();
    }

    /// <summary>Rounds both ends down and drops the cap.</summary>
    public MinMaxDamage(MinMaxDamageFix64 damage) : this((int)damage.Min, (int)damage.Max) { }

    public void ApplyCap()
    {
        if (_cap is not { } cap) return;
        Min = Math.Min(Min, cap);
        Max = Math.Min(Max, cap);
    }

    public void Add(MinMaxDamage other)
    {
        Min += other.Min;
        Max += other.Max;
        ApplyCap();
    }

    public MinMaxDamage Add(MinMaxDamageFix64 other)
    {
        Add(new MinMaxDamage(other));
        return this;
    }

    /// <summary>The middle of the range; halves are rounded to the even neighbour.</summary>
    public readonly int Avg => (int)Fix64.Round(((Fix64)Min + Max) / 2);

    public override readonly string ToString() => $"MinMaxDamage(Min: {Min}, Max: {Max}, Cap: {_cap})";
}

/// <summary>A range of damage before it is rounded.</summary>
public record struct MinMaxDamageFix64
{
    private Fix64? _cap;
    public Fix64 Min;
    public Fix64 Max;

    public MinMaxDamageFix64(Fix64 min, Fix64 max, Fix64? cap = null)
    {
        (Min, Max, _cap) = (min, max, cap);
        ApplyCap();
    }

    public void ApplyCap()
    {
        if (_cap is not { } cap) return;
        Min = Fix64.Min(Min, cap);
        Max = Fix64.Min(Max, cap);
    }

    /// <summary>Raises both ends to at least the amount, even above the cap.</summary>
    public void MathMax(Fix64 amount)
    {
        Min = Fix64.Max(Min, amount);
        Max = Fix64.Max(Max, amount);
    }

    public override readonly string ToString() => $"MinMaxDamage64(Min: {Min}, Max: {Max}, Cap: {_cap})";
}
