using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Generated looks and sounds for ability visuals, by element. Templates are shared: effects that are seen often come from the pool.</summary>
internal static class AbilityArt
{
    private const string ProjectileFamily = "projectile:", LineFamily = "line:", SmokeFamily = "smoke:", ThingFamily = "thing:", SignFamily = "sign:", SparksFamily = "sparks:", SeekerFamily = "seeker:", OverlayFamily = "overlays:";
    internal const float HeavySpeed = 24;
    private const float FlightSpeed = 34, LongestFlight = 10, ThrowHeight = 3, SwerveHeight = 1.2f;

    /// <summary>What flies by its own weight, in an arc.</summary>
    private static readonly string[] _thrown = ["grenade", "rock", "vial", "egg", "barrel", "fish", "spore", "shell"];
    private static readonly Dictionary<string, SoundEvent> _sounds = [];

    static AbilityArt()
    {
        Recipes.Family(ProjectileFamily, name => name.Split('/') is [var element, var size, var thing] ? MakeProjectile(Enum.Parse<Element>(element), isHeavy: size == "heavy", strikes: size != "soft", thing) : null);
        Recipes.Family(SmokeFamily, name => MakeSmoke(Enum.Parse<Element>(name)));
        Recipes.Family(SeekerFamily, name => name.Split('/') is [var element, var thing] ? MakeSeeker(Enum.Parse<Element>(element), thing) : null);
        Recipes.Family(OverlayFamily, name => MakeOverlays(Enum.Parse<Element>(name)));
        Recipes.Family(SparksFamily, name => MakeSparks(Enum.Parse<Element>(name)));
        Recipes.Family(LineFamily, name => MakeLine(Enum.Parse<Element>(name)));
        Recipes.Family(ThingFamily, name => name.Split('/') is [var thing, var element, var gesture] ? PropArt.Get(thing, Enum.Parse<Element>(element), Enum.Parse<Gesture>(gesture)) : null);
        Recipes.Family(SignFamily, name => name.Split('/') is [var thing, var element] ? SignPlate.Get(thing, Enum.Parse<Element>(element)) : null);
        FieldFiller.For(Sound);
        FieldFiller.For(place => new StoppableSound { play = Sound(place).wwiseEvent });
        FieldFiller.For(place => Projectile(place.Own));
        FieldFiller.For(place => (AProjectile)Projectile(place.Own).ProjectilePrefab);
    }

    /// <summary>Where an effect of this name lies, somebody will be struck later.</summary>
    public static bool IsThreat(EffectType effect) => Looks.Of(effect).IsThreat;

    /// <param name="source">An effect's name, as groups tell it.</param>
    public static bool IsThreat(string source) => Enum.TryParse(source, out EffectType effect) && IsThreat(effect);

    /// <summary>What belongs to the land for good is part of the tile's model, and much else only counts for the rules.</summary>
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

    /// <param name="kind">Of <see cref="EffectArt.Kinds"/>.</param>
    public static SceneObject Effect(string kind, Element element, float size = 1, float seconds = 0.6f) =>
        EffectArt.Load(kind, element, size, seconds);

    /// <summary>An effect that stays until somebody removes it.</summary>
    /// <param name="kind">Of <see cref="EffectArt.Kinds"/>; those that only strike once are of no use here.</param>
    public static SceneObject LastingEffect(string kind, Element element, float size) =>
        EffectArt.LoadLasting(kind, element, size);

    /// <summary>Around the feet of whoever has something that lasts: as wide as his tile, or he would hide it.</summary>
    public static SceneObject Glow(Element element) => LastingEffect("aura", element, 1.15f);

    /// <summary>What covers the ground until somebody removes it, also where something grows.</summary>
    public static TileEffectOverlayConfig Overlays(Element element) => BuiltIn.Load<SceneObject>($"{OverlayFamily}{element}")!.Get<TileEffectOverlayConfig>()!;

    /// <param name="thing">What flies there, of <see cref="PropArt.Names"/>; only light without one.</param>
    public static ProjectileAnimationEventConfig Projectile(Element element, bool isHeavy = false, string thing = "") =>
        BuiltIn.Load<SceneObject>($"{ProjectileFamily}{element}/{(isHeavy ? "heavy" : "light")}/{thing}")!.Get<ProjectileAnimationEventConfig>()!;

    /// <summary>It flies to somebody without striking him.</summary>
    public static ProjectileAnimationEventConfig Light(Element element, string thing = "") => BuiltIn.Load<SceneObject>($"{ProjectileFamily}{element}/soft/{thing}")!.Get<ProjectileAnimationEventConfig>()!;

    /// <summary>It goes from one to the next.</summary>
    public static ProjectileAnimationEventConfig Smoke(Element element) => BuiltIn.Load<SceneObject>($"{SmokeFamily}{element}")!.Get<ProjectileAnimationEventConfig>()!;

    /// <summary>It leaves in one direction, and finds its way to the target by itself.</summary>
    public static SeekerProjectile Seeker(Element element, string thing) => BuiltIn.Load<SceneObject>($"{SeekerFamily}{element}/{thing}")!.Get<SeekerProjectile>()!;

    /// <summary>Sparks that leave somebody, and gather where they are told to.</summary>
    public static SceneObject Sparks(Element element) => BuiltIn.Load<SceneObject>($"{SparksFamily}{element}")!;

    /// <summary>Stands where a blow would hurt most.</summary>
    /// <param name="keeper">Holds it out of sight and beyond the end of the scene.</param>
    public static SceneObject CriticalMark(Transform keeper)
    {
        // Its size follows from the tiles that it stands for.
        const float share = 0.07f;
        SceneObject mark = new("Critical");
        mark.Transform.SetParent(keeper, false);
        var sign = EngineObject.Clone(Thing("target", Element.Blood, Gesture.Stay), mark.Transform);
        sign.Transform.LocalScale = new(share);
        return mark;
    }

    /// <summary>Where the tiles end from which somebody is weak.</summary>
    /// <param name="keeper">Holds it out of sight and beyond the end of the scene.</param>
    public static SceneObject EndOfWeakness(Transform keeper)
    {
        var end = MarkArt.End(Palette.Of(Element.Blood));
        end.Transform.SetParent(keeper, false);
        return end;
    }

    /// <summary>Rises from somebody's back.</summary>
    /// <param name="keeper">Holds it out of sight and beyond the end of the scene.</param>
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

    /// <summary>It stays between two units until somebody removes it.</summary>
    public static PersistentLineRenderer Line(Element element) => BuiltIn.Load<SceneObject>($"{LineFamily}{element}")!.Get<PersistentLineRenderer>()!;

    public static SceneObject Thing(string thing, Element element, Gesture gesture) => BuiltIn.Load<SceneObject>($"{ThingFamily}{thing}/{element}/{gesture}")!;

    /// <summary>For <see cref="AbilitySigns"/>.</summary>
    public static SceneObject Sign(string thing, Element element) => BuiltIn.Load<SceneObject>($"{SignFamily}{thing}/{element}")!;

    /// <summary>What the element sounds like, unless something else is told.</summary>
    /// <param name="name">Of an ability or effect, whose content may tell it, or a word for the sound.</param>
    /// <param name="strikes">Where nobody is struck, nothing sounds like a blow.</param>
    public static SoundEvent Sound(string name, Element element, bool strikes = true)
    {
        var family = Looks.TryFind(name, out var look) ? look.Sound : SoundArt.FamilyOf(name).Name;
        return Sound(family is not (null or "impact") ? family : element != Element.Steel ? element.ToString().ToLowerInvariant() : strikes ? "impact" : "whoosh");
    }

    private static SoundEvent Sound(FieldFiller.Place place) => SoundArt.FamilyOf(place.Field).Name is var told and not "impact" ? Sound(told) : place.Sound is { } own ? Sound(own) : Sound("", place.Own);

    /// <param name="family">Of <see cref="SoundArt.Families"/>.</param>
    public static SoundEvent Sound(string family)
    {
        lock (_sounds)
        {
            if (!_sounds.TryGetValue(family, out var sound)) _sounds.Add(family, sound = new() { Name = family, wwiseEvent = "ability_" + family });
            return sound;
        }
    }

    public static WeaponVisualConfig Weapon(WeaponProfile weapon, bool isSpecial, Element ofUnit)
    {
        var element = ElementOf(weapon.DamageProfileType, ofUnit);
        var isHeavy = weapon.DamageProfileType is DamageProfileType.HeavyRound or DamageProfileType.Blast;
        return new()
        {
            IsMelee = weapon.IsMelee, IsSpecial = isSpecial, DamageProfile = weapon.DamageProfileType,
            AnimationType = weapon.IsMelee ? ABaseUnitView.AbilityAnimationType.Attack : ABaseUnitView.AbilityAnimationType.Attack2,
            AttackProjectile = weapon.IsMelee ? null : Projectile(element, isHeavy), AlignHitToProjectileDirection = true,
            MeleeHitEffect = weapon.IsMelee ? Effect("slash", element, 0.75f) : null, MeleeHitPosition = CreateObjectPosition.TargetBase,
            MinimumCameraShake = isHeavy ? AbilityVisualsUtils.CameraShake.Minor : AbilityVisualsUtils.CameraShake.None,
            SoundConfig = new([new(AWeaponAttackAbilityVisualsBase.FIRE_EVENT, Sound(weapon.IsMelee
                ? element == Element.Blood ? "blood" : "sword"
                : element != Element.Steel ? element.ToString().ToLowerInvariant() : isHeavy ? "cannon" : "shot"))]),
        };
    }

    /// <summary>What is seen of something that flies. It ends when it has landed, not after a time.</summary>
    private static SceneObject AddTail(SceneObject flyer, Element element, float size, string thing = "", float sizeOfThing = 1)
    {
        var light = EffectArt.Get("trail", element, size);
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

    private static SceneObject MakeSeeker(Element element, string thing)
    {
        SceneObject root = new($"Seeker of {element}");
        AddTail(root, element, 1.25f, thing, 0.75f);
        var seeker = root.Add<SeekerProjectile>();
        (seeker._duration, seeker._startForce, seeker.SecondsToStayAliveAfterEnd) = (0.8f, 7, 0);
        return root;
    }

    private static SceneObject MakeOverlays(Element element)
    {
        SceneObject root = new($"Overlays of {element}");
        var overlays = root.Add<TileEffectOverlayConfig>();
        overlays.DefaultOverlayPrefab = LastingEffect("pool", element, 1);
        // Leaves hide the ground.
        overlays.tileOverlayPrefabs.AddRange(new[] { "Shrub", "DryBush" }.Select(id => new IdToSceneObject { Id = id, SceneObject = LastingEffect("thicket", element, 1) }));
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

    private static SceneObject MakeProjectile(Element element, bool isHeavy, bool strikes, string thing)
    {
        SceneObject shot = new($"Shot of {element}");
        var light = AddTail(shot, element, isHeavy ? 1.25f : 0.8f, thing, isHeavy ? 0.75f : 0.5f);
        var projectile = shot.Add<Projectile>();
        if (Array.IndexOf(_thrown, thing) >= 0 || thing == "rocket")
        {
            var way = light.Add<ProjectileEffects>();
            (way.SourceProjectile, way.ArcHeight, way.UseHorizontalArc, way.MaxMinSpread) = (projectile, thing == "rocket" ? SwerveHeight : ThrowHeight, thing == "rocket", new(0.5f, 2));
        }
        var speed = isHeavy || !strikes ? HeavySpeed : FlightSpeed;
        projectile.SpeedOverTime = Curve.Linear(speed, speed);
        var config = shot.Add<ProjectileAnimationEventConfig>();
        config.ProjectilePrefab = projectile;
        if (!strikes) return shot;
        config.SoundToPlayOnImpact = Sound(isHeavy ? "explosion" : "impact");
        (config.ObjectToInstantiateOnStart, config.ObjectToInstantiateOnImpact) = (Effect("burst", element, 0.3f, 0.3f), Effect("burst", element, isHeavy ? 0.95f : 0.6f));
        return shot;
    }
}
