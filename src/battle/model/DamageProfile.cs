namespace KalnBattle;

/// <summary>How damage of one kind treats armour.</summary>
public class DamageProfile(DamageProfileType damageProfileType, int piercingDamageRatio, List<DamageTrait>? damageTraits)
{
    public DamageProfileType DamageProfileType = damageProfileType;
    /// <summary>The percentage of the damage that armour cannot block.</summary>
    public int PiercingDamageRatio = piercingDamageRatio;
    public List<DamageTrait> DamageTraits = damageTraits ?? [];

    public bool HasTrait(DamageTrait trait) => DamageTraits.Contains(trait);

    public override string ToString() => $"DamageProfile(piercingDmg: {PiercingDamageRatio}, traits: {DamageTraits.ToStringIncludingContent()})";
}

public class WeaponProfile
{
    private const int MostHits = 1000;

    public DamageProfileType DamageProfileType;
    public DamageProfile? DamageProfile;

    /// <summary>The number of hits, limited because each hit takes time and the number may come from a recording or an opponent.</summary>
    public int Hits { get; set => field = Math.Min(value, MostHits); }
    /// <summary>The range of the weapon; null or 1 for a melee weapon.</summary>
    public int? Range;

    [Newtonsoft.Json.JsonIgnore] public bool IsMelee => Range is null or < 2;
    [Newtonsoft.Json.JsonIgnore] public bool IsRanged => !IsMelee;

    public override string ToString() => $"Weapon(damageProfile: {DamageProfileType}, hits: {Hits}, {(IsMelee ? "melee" : $"range: {Range}")})";
}
