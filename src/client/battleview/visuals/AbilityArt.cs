using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The kinds of shots. The first four serve abilities; the others belong to weapons.</summary>
internal enum Shot { Light, Heavy, Soft, Glint, Orb, Bullet, Volley, Ball, Ray, Thrown }

/// <summary>Generated art and sounds for the visuals of abilities, by element. Templates are shared, and frequent effects are pooled.</summary>
internal static class AbilityArt
{
    private const string ProjectileFamily = "projectile:", LineFamily = "line:", SmokeFamily = "smoke:", ThingFamily = "thing:", SignFamily = "sign:", RelicFamily = "relic:", SparksFamily = "sparks:", SeekerFamily = "seeker:", OverlayFamily = "overlays:";
    internal const float HeavySpeed = 24;
    private const float FlightSpeed = 34, BulletSpeed = 50, LongestFlight = 10, ThrowHeight = 3, SwerveHeight = 1.2f;

    /// <summary>Objects that are thrown and fly in an arc.</summary>
    private static readonly string[] _thrown = ["grenade", "rock", "vial", "egg", "barrel", "fish", "spore", "shell"];
    private static readonly Dictionary<string, SoundEvent> _sounds = [];

    static AbilityArt()
    {
        Recipes.Family(ProjectileFamily, name => name.Split('/') is [var element, var shot, var thing] ? MakeProjectile(Enum.Parse<Element>(element), Enum.Parse<Shot>(shot), thing) : null);
        Recipes.Family(SmokeFamily, name => MakeSmoke(Enum.Parse<Element>(name)));
        Recipes.Family(SeekerFamily, name => name.Split('/') is [var element, var thing] ? MakeSeeker(Enum.Parse<Element>(element), thing) : null);
        Recipes.Family(OverlayFamily, name => MakeOverlays(Enum.Parse<Element>(name)));
        Recipes.Family(SparksFamily, name => MakeSparks(Enum.Parse<Element>(name)));
        Recipes.Family(LineFamily, name => MakeLine(Enum.Parse<Element>(name)));
        Recipes.Family(ThingFamily, name => name.Split('/') is [var thing, var element, var gesture] ? PropArt.Get(thing, Enum.Parse<Element>(element), Enum.Parse<Gesture>(gesture)) : null);
        Recipes.Family(RelicFamily, Relic.Of);
        Recipes.Family(SignFamily, name => name.Split('/') is [var thing, var element] ? SignPlate.Get(thing, Enum.Parse<Element>(element)) : null);
    }

    /// <summary>Whether the effect announces an attack on its place.</summary>
    public static bool IsThreat(EffectType effect) => Looks.Of(effect).IsThreat;

    /// <param name="source">The name of an effect, as the groups of the stream have it.</param>
    public static bool IsThreat(string source) => Enum.TryParse(source, out EffectType effect) && IsThreat(effect);

    /// <summary>Marks a place that the player's own side will strike, so that nobody takes it for a danger.</summary>
    public static SceneObject OwnStrike => LastingEffect("strike", Element.Steel, 1);

    /// <summary>Whether an effect stays visible on the ground. Permanent ones are part of the tile's model, and others matter only for the rules.</summary>
    public static bool StaysOnGround(StepMessage received, EffectType effect) =>
        !StaticBattleRules.Effect.IsInvisible(effect) && (received.Tags.ContainsKey(TagKey.Effect_RemainingTurns) || effect == EffectType.EnvEndBombardment || IsThreat(effect));

    /// <summary>The element of a unit's weapons and powers.</summary>
    public static Element ElementOf(string unitId) => UnitArt.Look(unitId).Element;

    public static Element ElementOf(DamageProfileType damage, Element ofUnit) => damage switch
    {
        DamageProfileType.Flame => Element.Fire,
        DamageProfileType.Particle or DamageProfileType.Plasma or DamageProfileType.Quon or DamageProfileType.Pulse => Element.Plasma,
        DamageProfileType.Acid or DamageProfileType.Toxic or DamageProfileType.Bio => Element.Toxic,
        DamageProfileType.Psychic or DamageProfileType.Orvalic => Element.Psychic,
        DamageProfileType.Energy or DamageProfileType.Gauss or DamageProfileType.Chain or DamageProfileType.Scorv => Element.Energy,
        DamageProfileType.Eviscerate => Element.Blood,
        DamageProfileType.Projectile or DamageProfileType.HeavyRound or DamageProfileType.Blast or DamageProfileType.Piercing => Element.Steel,
        _ => ofUnit,
    };

    /// <param name="kind">One of <see cref="EffectArt.Kinds"/>.</param>
    public static SceneObject Effect(string kind, Element element, float size = 1, float seconds = 0.6f) =>
        EffectArt.Load(kind, element, size, seconds);

    /// <summary>An effect that stays until it is removed.</summary>
    /// <param name="kind">One of <see cref="EffectArt.Kinds"/>. Kinds that only show a single impact can't be used.</param>
    public static SceneObject LastingEffect(string kind, Element element, float size) =>
        EffectArt.LoadLasting(kind, element, size);

    /// <summary>A thin ring around the feet of a unit with a lasting effect. It lies within the mark of the unit's side, and leaves the ground free.</summary>
    public static SceneObject Glow(Element element) => LastingEffect("grace", element, 1.15f);

    /// <summary>Overlays that cover the ground until they are removed, with a variation for tiles with plants.</summary>
    public static TileEffectOverlayConfig Overlays(Element element) => BuiltIn.Load<SceneObject>($"{OverlayFamily}{element}")!.Get<TileEffectOverlayConfig>()!;

    /// <param name="thing">The object that flies, one of <see cref="PropArt.Names"/>; empty for a mere light.</param>
    public static ProjectileAnimationEventConfig Projectile(Element element, bool isHeavy = false, string thing = "") => Projectile(element, isHeavy ? Shot.Heavy : Shot.Light, thing);

    /// <summary>A light that flies to a unit without hitting it.</summary>
    public static ProjectileAnimationEventConfig Light(Element element, string thing = "") => Projectile(element, Shot.Soft, thing);

    /// <summary>A small light that only tells whom an ability concerns. Nobody takes it for a shot.</summary>
    public static ProjectileAnimationEventConfig Glint(Element element) => Projectile(element, Shot.Glint, "");

    private static ProjectileAnimationEventConfig Projectile(Element element, Shot shot, string thing) =>
        BuiltIn.Load<SceneObject>($"{ProjectileFamily}{element}/{shot}/{thing}")!.Get<ProjectileAnimationEventConfig>()!;

    /// <summary>Smoke that moves from one unit to the next.</summary>
    public static ProjectileAnimationEventConfig Smoke(Element element) => BuiltIn.Load<SceneObject>($"{SmokeFamily}{element}")!.Get<ProjectileAnimationEventConfig>()!;

    /// <summary>A missile that starts in one direction and then finds its target.</summary>
    public static SeekerProjectile Seeker(Element element, string thing) => BuiltIn.Load<SceneObject>($"{SeekerFamily}{element}/{thing}")!.Get<SeekerProjectile>()!;

    /// <summary>Sparks that leave a unit and gather at a given place.</summary>
    public static SceneObject Sparks(Element element) => BuiltIn.Load<SceneObject>($"{SparksFamily}{element}")!;

    /// <summary>The mark of the place where a hit would do the greatest damage.</summary>
    /// <param name="keeper">An inactive parent that outlives the scene.</param>
    public static SceneObject CriticalMark(Transform keeper)
    {
        // The size is a share of that of the marked tiles.
        const float share = 0.07f;
        SceneObject mark = new("Critical");
        mark.Transform.SetParent(keeper, false);
        var sign = EngineObject.Clone(Thing("target", Element.Blood, Gesture.Stay), mark.Transform);
        sign.Transform.LocalScale = new(share);
        return mark;
    }

    /// <summary>The border of the tiles from which attacks find a unit's weak side.</summary>
    /// <param name="keeper">An inactive parent that outlives the scene.</param>
    public static SceneObject EndOfWeakness(Transform keeper)
    {
        var end = MarkArt.End(Palette.Of(Element.Blood));
        end.Transform.SetParent(keeper, false);
        return end;
    }

    /// <summary>Smoke that rises from a unit's back.</summary>
    /// <param name="keeper">An inactive parent that outlives the scene.</param>
    public static SceneObject BackpackSmoke(Element element, Transform keeper)
    {
        SceneObject root = new($"Backpack smoke of {element}");
        root.Transform.SetParent(keeper, false);
        var particles = root.Add<ParticleSystem>();
        (particles.SharedMaterial, particles.Rate, particles.Space, particles.PlayOnEnable) = (EffectPictures.Get(Spot.Smoke, false), (9, 9), ParticleSpace.World, false);
        particles.Loop = true;
        (particles.Life, particles.Size, particles.Speed, particles.Gravity, particles.Shape) = ((0.9f, 1.5f), (0.8f, 1.3f), (0.1f, 0.4f), -1.2f, new() { Kind = "Sphere", Radius = 0.15f });
        particles.Color = (Palette.Of(element).WithAlpha(0.8f), Palette.Of(element).Dark(0.4f).WithAlpha(0.85f));
        return root;
    }

    /// <summary>A line between two units that stays until it is removed.</summary>
    public static PersistentLineRenderer Line(Element element) => BuiltIn.Load<SceneObject>($"{LineFamily}{element}")!.Get<PersistentLineRenderer>()!;

    public static SceneObject Thing(string thing, Element element, Gesture gesture) => BuiltIn.Load<SceneObject>($"{ThingFamily}{thing}/{element}/{gesture}")!;

    /// <summary>The hat or the weapon that a fallen unit leaves behind; null for bodies without either.</summary>
    public static SceneObject? RelicOf(string unitId) => BuiltIn.Load<SceneObject>(RelicFamily + unitId);

    /// <summary>The template of a sign for <see cref="AbilitySigns"/>.</summary>
    public static SceneObject Sign(string thing, Element element) => BuiltIn.Load<SceneObject>($"{SignFamily}{thing}/{element}")!;

    /// <summary>The sound of the element, unless the content names another one.</summary>
    /// <param name="name">The name of an ability or effect whose content may name a sound, or a word for the sound.</param>
    /// <param name="strikes">Whether there is a hit. If not, the sound isn't that of a hit.</param>
    public static SoundEvent Sound(string name, Element element, bool strikes = true)
    {
        var family = Looks.TryFind(name, out var look) ? look.Sound : SoundArt.FamilyOf(name).Name;
        return Sound(family is not (null or "impact") ? family : element != Element.Steel ? element.ToString().ToLowerInvariant() : strikes ? "impact" : "whoosh");
    }

    /// <param name="family">One of <see cref="SoundArt.Families"/>.</param>
    public static SoundEvent Sound(string family)
    {
        lock (_sounds)
        {
            if (!_sounds.TryGetValue(family, out var sound)) _sounds.Add(family, sound = new() { Name = family, wwiseEvent = "ability_" + family });
            return sound;
        }
    }

    /// <summary>The kind of effect that shows a blow of the unit's weapon.</summary>
    public static string BlowOf(string unitId) => UnitArt.Look(unitId) switch
    {
        { Trade: Trade.Ram } => "thrust",
        { Weapon: Art.Weapon.Axe or Art.Weapon.Scythe or Art.Weapon.GreatScythe } => "cleave",
        { Weapon: Art.Weapon.Blade or Art.Weapon.Sickles or Art.Weapon.Knives } => "slash",
        { Weapon: Art.Weapon.Claw } => "claws",
        { Weapon: Art.Weapon.Spear or Art.Weapon.Drills or Art.Weapon.Rifle or Art.Weapon.Longarm } => "thrust",
        { Weapon: Art.Weapon.Staff or Art.Weapon.Storm or Art.Weapon.Lantern } => "hex",
        _ => "smash",
    };

    private static (Shot Shot, string Thing) ShotOf(Art.Weapon weapon, Element element) => weapon switch
    {
        Art.Weapon.Bow => (Shot.Thrown, "dart"), Art.Weapon.Knives => (Shot.Thrown, "dagger"), Art.Weapon.Kegs => (Shot.Thrown, "barrel"), Art.Weapon.Bomb => (Shot.Thrown, "grenade"), Art.Weapon.Spear => (Shot.Thrown, "spear"),
        Art.Weapon.Staff or Art.Weapon.Storm or Art.Weapon.Lantern => (Shot.Orb, ""),
        Art.Weapon.Cannon or Art.Weapon.Launcher or Art.Weapon.Rocket => (Shot.Ball, ""),
        Art.Weapon.Barrels => (Shot.Volley, ""),
        _ => (element is Element.Plasma or Element.Energy or Element.Psychic or Element.Holy ? Shot.Ray : Shot.Bullet, ""),
    };

    public static WeaponVisualConfig Weapon(WeaponProfile weapon, bool isSpecial, string unitId)
    {
        var look = UnitArt.Look(unitId);
        var element = ElementOf(weapon.DamageProfileType, look.Element);
        var (shot, thing) = ShotOf(look.Weapon, element);
        var isHeavy = weapon.DamageProfileType is DamageProfileType.HeavyRound or DamageProfileType.Blast;
        return new()
        {
            IsMelee = weapon.IsMelee, IsSpecial = isSpecial, DamageProfile = weapon.DamageProfileType,
            AnimationType = weapon.IsMelee ? ABaseUnitView.AbilityAnimationType.Attack : ABaseUnitView.AbilityAnimationType.Attack2,
            AttackProjectile = weapon.IsMelee ? null : Projectile(element, shot, thing), AlignHitToProjectileDirection = true,
            MeleeHitEffect = weapon.IsMelee ? Effect(BlowOf(unitId), element, 0.75f) : null, MeleeHitPosition = CreateObjectPosition.TargetBase,
            MinimumCameraShake = isHeavy ? AbilityVisualsUtils.CameraShake.Minor : AbilityVisualsUtils.CameraShake.None,
            SoundConfig = new([new(AWeaponAttackAbilityVisualsBase.FIRE_EVENT, Sound(weapon.IsMelee
                ? element == Element.Blood ? "blood" : "sword"
                : element != Element.Steel ? element.ToString().ToLowerInvariant() : isHeavy ? "cannon" : "shot"))]),
        };
    }

    /// <summary>Adds the visible parts of a flying object. They end when it has landed, not after a given time.</summary>
    private static SceneObject AddTail(SceneObject flyer, Element element, float size, string thing = "", float sizeOfThing = 1, string kind = "trail")
    {
        var light = EffectArt.Get(kind, element, size);
        light.Transform.SetParent(flyer.Transform, false);
        if (thing != "")
        {
            var body = PropArt.Get(thing, element, Gesture.Fly).Transform;
            body.SetParent(light.Transform, false);
            body.LocalScale = new(sizeOfThing);
        }
        EngineObject.DestroyNow(light.Get<EffectEnd>());
        foreach (var particles in flyer.GetInChildren<ParticleSystem>(inactive: true)) particles.Duration = LongestFlight;
        return light;
    }

    /// <summary>The kind of effect behind an object, or the given one for mere light.</summary>
    private static string TailOf(string thing, string ofLight) => thing switch { "" => ofLight, "rocket" or "rockets" or "shell" => "wake", _ => "streak" };

    private static SceneObject MakeSeeker(Element element, string thing)
    {
        SceneObject root = new($"Seeker of {element}");
        AddTail(root, element, 1.25f, thing, 0.75f, TailOf(thing, "trail"));
        var seeker = root.Add<SeekerProjectile>();
        (seeker._duration, seeker._startForce, seeker.SecondsToStayAliveAfterEnd) = (0.8f, 7, 0);
        return root;
    }

    private static SceneObject MakeOverlays(Element element)
    {
        SceneObject root = new($"Overlays of {element}");
        var overlays = root.Add<TileEffectOverlayConfig>();
        overlays.DefaultOverlayPrefab = LastingEffect("pool", element, 1);
        // On tiles with plants the leaves would hide a flat overlay. Fire chars them.
        if (element != Element.Fire) overlays.tileOverlayPrefabs.AddRange(new[] { "Shrub", "DryBush" }.Select(id => new IdToSceneObject { Id = id, SceneObject = LastingEffect("thicket", element, 1) }));
        return root;
    }

    private static SceneObject MakeSmoke(Element element)
    {
        SceneObject root = new($"Smoke of {element}");
        AddTail(root, element, 1.1f);
        root.Add<ProjectileAnimationEventConfig>().ProjectilePrefab = root.Add<MultiTargetProjectile>();
        root.Add<FadeObjectFadeOverTime>();
        return root;
    }

    private static SceneObject MakeSparks(Element element)
    {
        SceneObject root = new($"Sparks of {element}");
        var particles = root.Add<ParticleSystem>();
        (particles.SharedMaterial, particles.Max, particles.Burst, particles.Rate, particles.Duration, particles.Space) = (EffectPictures.Get(Spot.Orb, true), 24, 24, default, 0.05f, ParticleSpace.World);
        (particles.Life, particles.Size, particles.Speed, particles.Drag, particles.Shape) = ((0.7f, 0.9f), (0.3f, 0.55f), (4, 8), 2, new() { Kind = "Sphere", Radius = 0.3f });
        particles.Color = (Palette.Of(element), Palette.Of(element).Light(0.5f));
        root.Add<ParticleAttractorOverLifetime>().AttractionOverLifetime = new((0, 0), (0.3f, 0.05f), (1, 0.6f));
        root.Add<DestroyAfterTime>().Seconds = 1.5f;
        return root;
    }

    private static SceneObject MakeLine(Element element)
    {
        SceneObject root = new($"Line of {element}");
        var line = root.Add<PersistentLineRenderer>();
        (line.Edge, line.Line) = (Add("Edge", 0.5f, Materials.Mark, Palette.Ink.Mix(Palette.Of(element), 0.3f), -1), Add("Line", 0.3f, Materials.Glow, Palette.Of(element).Light(0.35f), 1));
        return root;

        LineRenderer Add(string name, float width, Material material, Color color, int order)
        {
            SceneObject part = new(name);
            part.Transform.SetParent(root.Transform, false);
            var made = part.Add<LineRenderer>();
            (made.Width, made.SharedMaterial, made.SortingOrder, made.Color) = (width, material, order, new((0, color), (1, color)));
            return made;
        }
    }

    private static SceneObject MakeProjectile(Element element, Shot kind, string thing)
    {
        var (tail, size, speed, muzzle, hit, sizeOfHit) = kind switch
        {
            Shot.Heavy => ("trail", 1.25f, HeavySpeed, 1.3f, "hit", 1.4f), Shot.Soft => ("trail", 0.95f, HeavySpeed, 0, "", 0), Shot.Glint => ("trail", 0.5f, HeavySpeed, 0, "", 0),
            Shot.Bullet => ("bullet", 1, BulletSpeed, 0.85f, "puff", 1), Shot.Volley => ("volley", 1, BulletSpeed, 0.8f, "puff", 0.9f),
            Shot.Orb => ("trail", 0.95f, FlightSpeed, 0.8f, "charm", 1),
            Shot.Ball => ("ball", 1, HeavySpeed, 1.1f, "boom", 1), Shot.Ray => ("ray", 1, BulletSpeed, 0.75f, "hit", 0.8f), Shot.Thrown => ("bullet", 1, FlightSpeed, 0, "puff", 1),
            _ => ("trail", 0.95f, FlightSpeed, 0.8f, "hit", 1),
        };
        if ((hit, tail, element) is ("hit", "trail", Element.Psychic or Element.Holy or Element.Nature)) hit = "charm";
        SceneObject shot = new($"Shot of {element}");
        // An object is seen itself, and bare light has a body of its own.
        var light = AddTail(shot, element, size, thing, kind == Shot.Heavy ? 0.85f : 0.65f, TailOf(thing, tail));
        var projectile = shot.Add<Projectile>();
        if (Array.IndexOf(_thrown, thing) >= 0 || thing == "rocket")
        {
            var way = light.Add<ProjectileEffects>();
            (way.SourceProjectile, way.ArcHeight, way.UseHorizontalArc, way.MaxMinSpread) = (projectile, thing == "rocket" ? SwerveHeight : ThrowHeight, thing == "rocket", new(0.5f, 2));
        }
        projectile.SpeedOverTime = Curve.Linear(speed, speed);
        // The light of fast shots is seen for a moment after they have struck.
        if (kind is Shot.Bullet or Shot.Volley or Shot.Ray) projectile.SecondsToStayAliveAfterEnd = 0.2f;
        var config = shot.Add<ProjectileAnimationEventConfig>();
        config.ProjectilePrefab = projectile;
        if (hit == "") return shot;
        config.SoundToPlayOnImpact = Sound(kind is Shot.Heavy or Shot.Ball ? "explosion" : "impact");
        (config.ObjectToInstantiateOnStart, config.ObjectToInstantiateOnImpact) = (muzzle > 0 ? Effect("muzzle", element, muzzle) : null, Effect(hit, element, sizeOfHit));
        return shot;
    }
}
