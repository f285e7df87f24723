using Art;
using Engine;

namespace KalnClient;

/// <summary>The silhouettes, each with a weapon that suits it.</summary>
sealed class PlanPage : ModelPage
{
    public override string Name => "plans";
    public override int Order => 10;

    static readonly (string Faction, Plan Plan, Weapon Weapon, int Crest)[] all =
    [
        ("Sarmanites", Plan.Fighter, Weapon.Blade, 26), ("Skorrani", Plan.Heavy, Weapon.Hammer, 4), ("Mirellan", Plan.Scout, Weapon.Rifle, 2), ("BelvoraOrdovar", Plan.Caster, Weapon.Staff, 12),
        ("Grukks", Plan.Brute, Weapon.Axe, 1), ("Azvarene", Plan.Flyer, Weapon.Spear, 5), ("Kelvardine", Plan.Hover, Weapon.Cannon, 0), ("Sylvarin", Plan.Rider, Weapon.Spear, 7),
        ("Vharrids", Plan.Pack, Weapon.Claw, 3), ("Nhorvane", Plan.Walker, Weapon.Cannon, 0), ("HierantFerranthis", Plan.Platform, Weapon.Launcher, 0), ("Aurvane", Plan.Crate, Weapon.Blade, 0),
    ];

    protected override IReadOnlyList<(string, Func<SceneObject>)> Models =>
        [.. all.Select(u => (u.Plan.ToString(), (Func<SceneObject>)(() => Facing(new UnitLook($"plan {u.Plan}", Faction.Get(u.Faction), u.Plan, u.Weapon, Element.Steel, u.Crest, 1, u.Plan == Plan.Pack ? 4 : 1)))))];

    internal static SceneObject Facing(UnitLook look, float turn = 205)
    {
        var unit = UnitArt.Model(look);
        unit.Transform.LocalAngles = new(0, turn, 0);
        return unit;
    }
}

sealed class FactionPage : ModelPage
{
    public override string Name => "factions";
    public override int Order => 11;
    protected override int Columns => 4;
    protected override IReadOnlyList<(string, Func<SceneObject>)> Models =>
        [.. Faction.All.Select((f, i) => (InWords(f.Id), (Func<SceneObject>)(() => PlanPage.Facing(new UnitLook($"faction {f.Id}", f, Plan.Fighter, (Weapon)(i % 4), Element.Steel, 20 + i)))))];

    static string InWords(string id) => string.Concat(id.Select((c, i) => i > 0 && char.IsUpper(c) ? $" {c}" : c.ToString()));
}

sealed class WeaponPage : ModelPage
{
    public override string Name => "weapons";
    public override int Order => 12;
    protected override IReadOnlyList<(string, Func<SceneObject>)> Models =>
        [.. Enum.GetValues<Weapon>().Select((w, i) => (w.ToString(), (Func<SceneObject>)(() => PlanPage.Facing(new UnitLook($"weapon {w}", Faction.All[i % Faction.All.Count], w == Weapon.Staff ? Plan.Caster : Plan.Fighter, w, (Element)(i % 10), i * 3)))))];
}
