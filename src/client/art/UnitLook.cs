using KalnBattle;

namespace Art;

/// <summary>The silhouettes, which tell units apart even when they are very small.</summary>
public enum Plan { Fighter, Heavy, Scout, Caster, Brute, Flyer, Hover, Rider, Pack, Walker, Platform, Crate, Egg, Mine, Plant, Spore, Boulder, Toadstool, Tree, Beast, Figure }

public enum Weapon { Blade, Hammer, Axe, Spear, Claw, Pistol, Rifle, Barrels, Cannon, Launcher, Staff, Club, Bomb, Scythe, Longarm, Sickles, Drills, Storm, Rocket, Flail, GreatScythe, Lantern, Chain, Fists, Bow, Knives,
    Kegs }

/// <summary>
/// The tasks of common enemies in a battle. As many units of one faction stand together, each trade has a body and a large weapon, which are the same in every faction: a player who knows one bomber knows all others. Its bright colour is that of its faction.
/// </summary>
public enum Trade { None, Brawler, Soldier, Gunner, Marksman, Bomber, Hunter, Reaper, Digger, Caster, Swarm, Burster, Gun, Ram }

/// <summary>The special features of single bodies: large enough for the board, and near enough to the head for a portrait.</summary>
public enum Oddity { None, Shell, TwoHeads, Belly, SpiderLegs, Chained, Stone }

/// <summary>The bodies of single heroes. Each has an outline of its own.</summary>
public enum Stature { None, Stork, Musketeer, Knight, Wardrobe, Dancer, Mantis, Porter, Hermit, Pear, Smith, Sage, Ranger }

/// <summary>The proportions of people, who are told apart by them even as shadows.</summary>
public enum Build { Sturdy, Slim, Broad, Stout, Hunched, Small }

/// <summary>What is seen of a face from afar: the eyes or what hides them, and what grows below the nose.</summary>
public enum Mien { Frank, Calm, Angry, Visor, Slits, Goggles, Moustache, Beard }

/// <summary>
/// The look of a unit: silhouette first, then faction colours, weapon in the colour of its damage, and crest. The crest's number also decides about shield and cape. "Shots" says how often an ability's animation fires.
/// </summary>
public sealed record UnitLook(string UnitId, Faction Faction, Plan Plan, Weapon Weapon, Element Element, int Crest = 0, float Size = 1, int Members = 1, int Shots = 3, bool IsBoss = false, Trade Trade = Trade.None,
    bool IsShieldBearer = false)
{
    /// <summary>The object of <see cref="PropArt"/> that the unit looks like; "" for units with a usual body.</summary>
    public string Figure { get; init; } = "";
    public bool IsSkeleton => Figure == "skeleton";

    /// <summary>Whether the figure is a small animal or a spirit, which has a body of its own on the board instead of the flat object.</summary>
    public bool IsCritter => Figure is "bug" or "crab" or "frog" or "tadpole" or "fish" or "bee" or "ghost" or "drone" or "dragon";
    public Oddity Oddity { get; init; }
    public Stature Stature { get; init; }
    public bool IsGhost { get; init; }

    /// <summary>Whether the figure fights on the other side than its kind usually does: a hero against the player, or a common enemy for him.</summary>
    public bool IsTurncoat { get; init; }

    public bool Floats => Plan is Plan.Flyer or Plan.Hover or Plan.Spore || Figure is "drone" or "dragon" or "bee" or "ghost" or "fish";

    /// <summary>Whether the unit is nobody's friend, which is seen in its face.</summary>
    public bool IsMean => Trade != Trade.None || IsBoss;

    /// <summary>Trade and people decide about the figure; heroes of one people differ in it.</summary>
    public Build Build => Trade switch
    {
        Trade.Brawler => Faction.Head == Head.Beard ? Build.Stout : Build.Broad, Trade.Gunner or Trade.Bomber => Build.Stout, Trade.Marksman or Trade.Hunter or Trade.Reaper => Build.Slim, Trade.Digger => Build.Hunched,
        Trade.Soldier => Faction.Head switch { Head.Orc => Build.Small, Head.Beard => Build.Stout, _ => Build.Sturdy },
        not Trade.None => Build.Sturdy,
        _ when Plan == Plan.Brute => Build.Broad,
        _ when Plan == Plan.Caster => Build.Sturdy,
        _ => Faction.Head switch
        {
            Head.Beard => Build.Stout, Head.Insect or Head.Skull => Build.Sturdy, Head.Orc => Plan == Plan.Heavy ? Build.Broad : Build.Small,
            var head => ((Crest + Crest / 5 + (int)head) % 4) switch { 0 => Build.Broad, 1 => Build.Slim, 2 => Build.Stout, _ => Build.Sturdy },
        },
    };

    public Mien Mien => Faction.Head switch
    {
        Head.Orc or Head.Insect or Head.Bird or Head.Skull or Head.Beard or Head.Lens => IsMean ? Mien.Angry : Crest % 2 == 0 ? Mien.Calm : Mien.Frank,
        var head when Trade != Trade.None => Trade switch
        {
            Trade.Caster => Mien.Beard, Trade.Soldier or Trade.Reaper => head is Head.Crown or Head.Spire ? Mien.Angry : Mien.Slits, _ => Mien.Angry,
        },
        Head.Horned => ((Crest + Crest / 5) % 4) switch { 0 => Mien.Slits, 1 => Mien.Angry, 2 => Mien.Visor, _ => Mien.Beard },
        Head.Spire => ((Crest + Crest / 5) % 4) switch { 0 => Mien.Visor, 1 => Mien.Calm, 2 => Mien.Slits, _ => Mien.Goggles },
        _ => ((Crest + Crest / 5) % 6) switch { 0 => Mien.Frank, 1 => Mien.Calm, 2 => Mien.Moustache, 3 => Mien.Visor, 4 => Mien.Beard, _ => Mien.Goggles },
    };

    /// <summary>The number of crests.</summary>
    internal const int Crests = 40;

    /// <summary>Which of five colours cape and shoulders have; units with the same crest differ in it.</summary>
    public int Tone => Crest / 5 % 5;
    public bool Cape => Crest / 5 % 2 == 1;
    public bool Shield => IsShieldBearer || Trade == Trade.None && Crest / 20 % 2 == 1 && Weapon is Weapon.Blade or Weapon.Hammer or Weapon.Axe or Weapon.Spear;
}

/// <summary>Finds the looks of all units of a configuration. They follow from the units' content, or else from their traits, weapons and abilities, but never from their names.</summary>
internal static class UnitLooks
{
    /// <summary>Returns the id of the unit whose look this one has, even if that unit is not in the configuration.</summary>
    private static string KindOf(UnitConfiguration unit) => UnitNamingConventions.GetUnitIdWithoutLevel(string.IsNullOrEmpty(unit.VisualId) ? unit.Id : unit.VisualId);

    public static Dictionary<string, UnitLook> Find(IEnumerable<UnitConfiguration> units)
    {
        var all = units.DistinctBy(u => u.Id).OrderBy(u => u.Id, StringComparer.Ordinal).ToArray();
        var looks = all.ToDictionary(unit => unit.Id, Describe);
        // These units look like another one. They are lent heroes, for instance, or heroes who lead the enemies, and wear the crown for that.
        var kinds = all.ToLookup(unit => UnitNamingConventions.GetUnitIdWithoutLevel(unit.Id));
        foreach (var unit in all)
            if (KindOf(unit) != UnitNamingConventions.GetUnitIdWithoutLevel(unit.Id) && kinds[KindOf(unit)].FirstOrDefault() is { } model)
                looks[unit.Id] = looks[model.Id] with { IsBoss = looks[unit.Id].IsBoss || looks[model.Id].IsBoss };
        return looks;
    }

    public static UnitLook Describe(UnitConfiguration unit)
    {
        var own = Looks.OfUnit(KindOf(unit));
        var plan = own.Plan ?? PlanOf(unit, own.IsHeavy);
        // In campaigns, common strong enemies can lead as well. They have no trait that tells it.
        var isBoss = unit.Traits.Contains(UnitTrait.Boss) || Looks.OfUnit(UnitNamingConventions.GetUnitIdWithoutLevel(unit.Id)).IsBoss;
        var size = isBoss ? 1.4f : unit.Traits.Contains(UnitTrait.BigTarget) ? 1.3f : unit.Traits.Contains(UnitTrait.Diminutive) ? 0.8f : 1;
        UnitLook look = new(unit.Id, Faction.Get(unit.Faction), plan, own.Weapon ?? WeaponOf(unit, plan), EggOf(unit) ?? ElementOf(unit.Weapons.FirstOrDefault()?.DamageProfileType ?? DamageProfileType.None),
            own.Crest, own.Size ?? size, unit.NumberOfMembers,
            unit.ActiveAbilities.Contains(ActiveAbilityType.HeroicFusillade) ? 6 : unit.ActiveAbilities.Contains(ActiveAbilityType.DeathScream) ? 5 : 3, isBoss, IsShieldBearer: own.HasShield)
            { Oddity = own.Oddity, Stature = own.Stature, IsGhost = own.IsGhost };
        if (own.Colours is var (main, trim)) look = look with { Faction = look.Faction with { Main = main, Trim = trim } };
        if (own.Thing != "") return look with { Plan = Plan.Figure, Figure = own.Thing, Weapon = Weapon.Claw, Members = 1 };
        if ((own.Trade ?? (own is { IsEnemy: true, IsBoss: false } ? TradeOf(unit, plan) : Trade.None)) is var trade and not Trade.None)
            return look with { Trade = trade, Plan = trade < Trade.Swarm && plan != Plan.Beast ? BodyOf(trade, unit) : plan, Weapon = own.Weapon ?? ToolOf(trade, look.Weapon) };
        return look;
    }

    /// <summary>Returns the trade of a common enemy; "None" for heroes and objects, which have a look of their own.</summary>
    private static Trade TradeOf(UnitConfiguration unit, Plan plan)
    {
        if (unit.Traits.Contains(UnitTrait.Hero)) return Trade.None;
        switch (plan)
        {
            case Plan.Pack: return Trade.Swarm;
            case Plan.Spore: return Trade.Burster;
            case Plan.Platform: return Trade.Gun;
            case Plan.Walker when unit.Weapons is [{ IsMelee: true }, ..]: return Trade.Ram;
            case not (Plan.Fighter or Plan.Heavy or Plan.Scout or Plan.Caster or Plan.Brute or Plan.Beast): return Trade.None;
        }
        foreach (var ability in unit.ActiveAbilities)
            switch (ability)
            {
                case ActiveAbilityType.FragBomb: return Trade.Bomber;
                case ActiveAbilityType.BrunhalRocketLauncher or ActiveAbilityType.MacroPlasmaIncinerator: return Trade.Gunner;
                case ActiveAbilityType.TunnelingHorror: return Trade.Digger;
                case ActiveAbilityType.ScytheOfDust: return Trade.Reaper;
            }
        var far = unit.Weapons.Find(weapon => !weapon.IsMelee);
        if (far is { Hits: 1, Range: >= 3, DamageProfileType: DamageProfileType.Gauss }) return Trade.Marksman;
        if (unit.Class == UnitClass.MAG || plan == Plan.Caster) return Trade.Caster;
        if (far != null && !unit.Weapons[0].IsMelee) return Trade.Soldier;
        return unit.Movement >= 4 ? Trade.Hunter : Trade.Brawler;
    }

    private static Plan BodyOf(Trade trade, UnitConfiguration unit) => trade switch
    {
        Trade.Brawler => Plan.Heavy, Trade.Marksman or Trade.Hunter or Trade.Reaper => Plan.Scout, Trade.Digger => Plan.Brute, Trade.Caster => Plan.Caster, Trade.Gunner => Plan.Heavy,
        Trade.Soldier when unit.Movement >= 4 => Plan.Scout, _ => Plan.Fighter,
    };

    private static Weapon ToolOf(Trade trade, Weapon usual) => trade switch
    {
        Trade.Brawler => Weapon.Club, Trade.Marksman => Weapon.Longarm, Trade.Bomber => Weapon.Bomb, Trade.Hunter => Weapon.Sickles,
        Trade.Reaper => Weapon.Scythe, Trade.Digger => Weapon.Drills, Trade.Caster => Weapon.Storm, Trade.Gunner => Weapon.Rocket,
        // A pistol is too small to be seen from above.
        Trade.Soldier when usual == Weapon.Pistol => Weapon.Rifle, _ => usual,
    };

    private static Plan PlanOf(UnitConfiguration unit, bool isHeavy)
    {
        bool Has(UnitTrait trait) => unit.Traits.Contains(trait);
        if (Has(UnitTrait.MachineOfWar) || Has(UnitTrait.Emplacement)) return Plan.Platform;
        if (Has(UnitTrait.Vehicle) || Has(UnitTrait.Mechanical) && Has(UnitTrait.BigTarget)) return Plan.Walker;
        if (Has(UnitTrait.Flying)) return Has(UnitTrait.Mechanical) ? Plan.Hover : Plan.Flyer;
        if (Has(UnitTrait.Mounted) || Has(UnitTrait.BeastRuckla)) return Plan.Rider;
        if (Has(UnitTrait.Swarm) || Has(UnitTrait.Diminutive) || unit.Class == UnitClass.NONE && unit.NumberOfMembers > 2) return Plan.Pack;
        if (LiesThere(unit) is { } thing) return thing;
        if (unit.Class == UnitClass.NONE && unit.PassiveAbilities.Contains(TriggeredAbilityType.FloatingDeath)) return Plan.Spore;
        if (unit.Class == UnitClass.OBJ && unit.Weapons.Count > 0) return unit.Weapons[0].IsMelee ? Plan.Walker : Plan.Platform;
        if (Has(UnitTrait.Boss) || Has(UnitTrait.Hulking) || Has(UnitTrait.Terrifying)) return Plan.Brute;
        if (unit.Class == UnitClass.MAG || unit.Weapons.Exists(w => w.DamageProfileType == DamageProfileType.Psychic)) return Plan.Caster;
        if (unit.Movement >= 4) return Plan.Scout;
        return isHeavy ? Plan.Heavy : Plan.Fighter;
    }

    /// <summary>Returns the plan of units that are objects, as they neither walk nor strike; null for all others, also for decoys that are meant to look like a unit.</summary>
    private static Plan? LiesThere(UnitConfiguration unit)
    {
        if (!unit.Traits.Contains(UnitTrait.Object) && (unit.Movement > 0 || unit.Weapons.Count > 0 || !unit.Traits.Contains(UnitTrait.Steppable) && EggOf(unit) is null || unit.Traits.Contains(UnitTrait.Decoy)))
            return null;
        if (EggOf(unit) is not null) return Plan.Egg;
        if (unit.PassiveAbilities.Contains(TriggeredAbilityType.LandMine)) return Plan.Mine;
        return unit.PassiveAbilities.Exists(ability => ability is TriggeredAbilityType.LifeblossomSacrifice or TriggeredAbilityType.ToadstoolSpores or TriggeredAbilityType.TreeAncientHeal) ? Plan.Plant : Plan.Crate;
    }

    /// <summary>Returns the element of the dragon in an egg; null for other units.</summary>
    private static Element? EggOf(UnitConfiguration unit)
    {
        foreach (var ability in unit.PassiveAbilities)
            switch (ability)
            {
                case TriggeredAbilityType.DragonEggRed: return Element.Fire;
                case TriggeredAbilityType.DragonEggBlue: return Element.Cold;
                case TriggeredAbilityType.DragonEggGreen: return Element.Nature;
                case TriggeredAbilityType.DragonEggBlack: return Element.Psychic;
            }
        return null;
    }

    private static Weapon WeaponOf(UnitConfiguration unit, Plan plan)
    {
        if (plan == Plan.Pack) return Weapon.Claw;
        if (plan == Plan.Caster) return Weapon.Staff;
        var weapon = unit.Weapons.FirstOrDefault();
        if (weapon is null || weapon.IsMelee)
            return weapon?.DamageProfileType switch
            {
                DamageProfileType.Eviscerate => Weapon.Claw, DamageProfileType.Piercing => Weapon.Spear, _ => Weapon.Blade,
            };
        if (unit.Traits.Contains(UnitTrait.IndirectFire) || weapon.DamageProfileType == DamageProfileType.Blast) return Weapon.Launcher;
        if (weapon.Hits >= 3) return Weapon.Barrels;
        return weapon.Range >= 3 ? Weapon.Cannon : Weapon.Rifle;
    }

    public static Element ElementOf(DamageProfileType damage) => damage switch
    {
        DamageProfileType.Flame or DamageProfileType.Blast or DamageProfileType.HeavyRound => Element.Fire,
        DamageProfileType.Plasma or DamageProfileType.Particle or DamageProfileType.Quon => Element.Plasma,
        DamageProfileType.Hurlex => Element.Cold,
        DamageProfileType.Acid or DamageProfileType.Toxic => Element.Toxic,
        DamageProfileType.Psychic => Element.Psychic,
        DamageProfileType.Power or DamageProfileType.Orvalic => Element.Holy,
        DamageProfileType.Energy or DamageProfileType.Gauss or DamageProfileType.Pulse or DamageProfileType.Scorv => Element.Energy,
        DamageProfileType.Chain or DamageProfileType.Eviscerate => Element.Blood,
        DamageProfileType.Bio => Element.Nature,
        _ => Element.Steel,
    };
}
