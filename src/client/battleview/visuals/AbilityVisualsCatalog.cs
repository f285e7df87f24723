using System.Reflection;
using System.Runtime.CompilerServices;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>
/// Visuals for models that bring none. A class says by <see cref="ShowsAttribute"/> which abilities or effects it moves. What they look like is said by their content
/// (<see cref="Looks"/>), which with what happens is all that the others need.
/// </summary>
internal static class AbilityVisualsCatalog
{
    private static readonly string[] _struck = ["Hit", "Impact", "Damage", "Explo"],
        _staying = ["dome", "shadow", "sign", "pool", "blaze", "aura"];

    private static readonly Lazy<Classes> _active = new(() => new(typeof(AActiveAbilityVisualsBase))),
        _passive = new(() => new(typeof(APassiveAbilityVisualsBase))), _effects = new(() => new(typeof(ATriggeredEffectVisualsBase)));

    /// <param name="unitId">Whose element the effects have, unless the ability has its own.</param>
    public static AActiveAbilityVisualsBase Get(ActiveAbilityType type, string unitId) =>
        Load(_active.Value.Find(type, unitId) ?? typeof(StyledAbilityVisuals), type.ToString(), Looks.Of(type.ToString()), unitId, (AActiveAbilityVisualsBase visuals) => visuals.AbilityType = type);

    /// <param name="caster">None when nobody acts just now.</param>
    public static APassiveAbilityVisualsBase Get(TriggeredAbilityType type, string unitId, AUnitView? caster = null) =>
        Load((type == TriggeredAbilityType.GuildBossRunAway && caster != null ? AGuildBossRunAwayVisuals.WayOf(caster) : null) ?? _passive.Value.Find(type, unitId) ?? typeof(StyledPassiveVisuals), type.ToString(), Looks.Of(type.ToString()), unitId, (APassiveAbilityVisualsBase visuals) => visuals.PassiveAbilityType = type);

    /// <summary>For visuals that belong to the board.</summary>
    public static T Get<T>() where T : AActiveAbilityVisualsBase => (T)Load<AActiveAbilityVisualsBase>(typeof(T), typeof(T).Name, new(), "", _ => { });

    /// <summary>For what an effect does to others.</summary>
    public static APassiveAbilityVisualsBase GetOfEffect(EffectType type) =>
        Load(_passive.Value.Find(type, "") ?? typeof(StyledPassiveVisuals), type.ToString(), Looks.OfDeeds(type), "", (APassiveAbilityVisualsBase visuals) => visuals.OfEffect = type);

    /// <summary>Whether anybody has said what is seen of it when it does something to others.</summary>
    public static bool ShowsDeedsOf(EffectType type) => Looks.TryFind(type.ToString(), out _) || _passive.Value.Find(type, "") != null;

    public static ATriggeredEffectVisualsBase Get(EffectType type, string unitId) =>
        Load(_effects.Value.Find(type, unitId) ?? typeof(StyledEffectVisuals), type.ToString(), Looks.Of(type), unitId, (ATriggeredEffectVisualsBase visuals) => visuals.EffectType = type);

    public static bool HasOwnLook(EffectType type) => Looks.Of(type).Seen != null || _effects.Value.Find(type, "") != null;

    /// <summary>Classes that show an ability or effect of any unit.</summary>
    internal static IEnumerable<Type> ClassesInUse => [.. _active.Value.All, .. _passive.Value.All, .. _effects.Value.All, .. AGuildBossRunAwayVisuals.Ways];

    /// <summary>What is seen as long as something lasts, where that is more than light.</summary>
    private static readonly Dictionary<Type, string> _lasting = new()
    {
        [typeof(WrathfulDevotionEffectVisuals)] = "blaze", [typeof(SereneUnifierStormOfFireEffectVisuals)] = "blaze",
        [typeof(FearedInterrogatorEffectOwnerVisuals)] = "shadow", [typeof(FearedInterrogatorEffectVisuals)] = "shadow", [typeof(FearOfTheUnseenExtraDamageEffectVisuals)] = "shadow",
        [typeof(FearOfTheUnseenEffectVisuals)] = "shadow", [typeof(FearOfTheUnseenMovingEffectVisuals)] = "shadow", [typeof(DarknessVisuals)] = "shadow",
        [typeof(ProtectorImperativeEffectVisuals)] = "dome", [typeof(AnvilShieldEffectVisual)] = "dome",
    };

    private static T Load<T>(Type type, string name, Look look, string unitId, Action<T> setKey) where T : AbilityVisualsActions
    {
        var kind = _lasting.GetValueOrDefault(type, "aura");
        // Pictures of somebody are no burning ground.
        var usual = type.IsAssignableTo(typeof(PhantasmEffectVisuals)) ? Element.Psychic : type.IsAssignableTo(typeof(DefaultTileEffectVisuals)) ? Element.Fire : Element.Steel;
        var element = look.Element ?? (unitId != "" ? AbilityArt.ElementOf(unitId) : usual);
        // White would outshine the unit inside.
        if (kind == "dome" && element == Element.Steel) element = Element.Energy;
        var kept = Templates.Of(World.Current);
        if (kept.TryGetValue((type, name, element), out var known) && known != null) return (T)known;
        // Kept apart and switched off: copies are active.
        SceneObject holder = new("Visuals");
        holder.SetActive(false);
        SceneObject made = new(name);
        made.Transform.SetParent(holder.Transform, false);
        holder.KeepAcrossScenes = true;
        var visuals = (T)made.Add(type);
        if (visuals is IStyledVisuals styled) (styled.Name, styled.Element) = (name, element);
        setKey(visuals);
        // What is seen as long as the effect lasts. Most of it has a sign on the unit already.
        if (visuals is DefaultUnitEffectVisuals onUnit && UnitStates.StateOf(onUnit.EffectType) == null) onUnit.Effect ??= kind == "aura" ? AbilityArt.Glow(element) : AbilityArt.LastingEffect(kind, element, 0.7f);
        if (visuals is BrunhalRocketLauncher_EffectVisuals rocket)
        {
            // Blue means that they are one's own.
            var mark = AbilityArt.IsThreat(rocket.EffectType) ? "threat" : "crosshair";
            (rocket.Effect, rocket.EnemyEffect) = (rocket.Effect ?? AbilityArt.LastingEffect(mark, Element.Plasma, 1), rocket.EnemyEffect ?? AbilityArt.LastingEffect(mark, element, 1));
        }
        if (visuals is DefaultTileEffectVisuals onTile) onTile.Effect ??= AbilityArt.LastingEffect(AbilityArt.IsThreat(onTile.EffectType) ? "threat" : "sign", element, 1);
        if (visuals is ValkyrieStrike_EffectVisuals strike) strike.Effect ??= AbilityArt.LastingEffect("threat", element, 1);
        if (visuals is TimeFluxEffectVisual time) time.flowEffect ??= AbilityArt.LastingEffect("flow", element, 1);
        if (visuals is GrimRetributionCounterAttackEffectVisuals grim) grim.WeaponGlow ??= AbilityArt.LastingEffect("blaze", element, 0.3f);
        if (visuals is ArmouredMight_MoveVisual tank) tank.ExhaustSmoke ??= AbilityArt.BackpackSmoke(Element.Steel, holder.Transform);
        if (visuals is FearedInterrogatorEffectOwnerVisuals feared) (feared.Projectile, feared.BackpackSmoke) = (feared.Projectile ?? AbilityArt.Smoke(Element.Psychic), feared.BackpackSmoke ?? AbilityArt.BackpackSmoke(Element.Psychic, holder.Transform));
        if (visuals is WeakerRearArmourOwnerEffectVisuals rear) (rear.CritIcon, rear.BorderTileEffect) = (rear.CritIcon ?? AbilityArt.CriticalMark(holder.Transform), rear.BorderTileEffect ?? AbilityArt.EndOfWeakness(holder.Transform));
        // What an effect shows stays as long as the effect does; what it strikes with does not.
        FieldFiller.Fill(visuals, element, look.Sound, visuals is not ATriggeredEffectVisualsBase ? null : field =>
            Array.Exists(_struck, word => field.Contains(word, StringComparison.OrdinalIgnoreCase)) ? null
            : field.Contains("Tile", StringComparison.Ordinal) ? "sign" : EffectArt.KindOf(field) is var own && Array.IndexOf(_staying, own) >= 0 ? own : kind);
        kept[(type, name, element)] = visuals;
        return visuals;
    }

    /// <summary>The classes of one kind: abilities, passive ones or effects.</summary>
    private sealed class Classes
    {
        private readonly Dictionary<(Enum, string), Type> _told = [];

        public Classes(Type kind)
        {
            foreach (var type in kind.Assembly.GetTypes())
            {
                if (type.IsAbstract || !type.IsSubclassOf(kind)) continue;
                foreach (var shows in type.GetCustomAttributes<ShowsAttribute>(inherit: false))
                    foreach (var what in shows.What)
                        if (!_told.TryAdd((what, shows.Unit), type)) throw new InvalidOperationException($"{type.Name} and {_told[(what, shows.Unit)].Name} both show {what}.");
            }
        }

        public IEnumerable<Type> All => _told.Values;

        /// <summary>What is meant for a single unit counts before what is for all.</summary>
        public Type? Find(Enum what, string unitId) => _told.GetValueOrDefault((what, unitId)) ?? _told.GetValueOrDefault((what, ""));
    }

    private static class Templates
    {
        private static readonly ConditionalWeakTable<World, Dictionary<(Type, string, Element), Component>> _all = [];

        public static Dictionary<(Type, string, Element), Component> Of(World world) => _all.GetOrCreateValue(world);
    }
}

/// <summary>The abilities or effects that a class shows, whatever it is called.</summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true, Inherited = false)]
public sealed class ShowsAttribute : Attribute
{
    public ShowsAttribute(params ActiveAbilityType[] abilities) => What = [.. abilities];
    public ShowsAttribute(params TriggeredAbilityType[] abilities) => What = [.. abilities];

    /// <summary>On visuals of a passive ability: what the effect does to others.</summary>
    public ShowsAttribute(params EffectType[] effects) => What = [.. effects];

    public IReadOnlyList<Enum> What { get; }

    /// <summary>The only unit for which the class shows it.</summary>
    public string Unit { get; init; } = "";
}

/// <summary>Visuals whose look stands in the content under a name.</summary>
public interface IStyledVisuals
{
    string Name { get; set; }
    Element Element { get; set; }
}
