using System.Reflection;
using System.Runtime.CompilerServices;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>
/// Creates visuals for models that have none. The <see cref="ShowsAttribute"/> of a class names its abilities or effects. Their art is defined in the content (<see cref="Looks"/>). All others use default classes, which need only the content and the events.
/// </summary>
internal static class AbilityVisualsCatalog
{
    private static readonly Lazy<Classes> _active = new(() => new(typeof(AActiveAbilityVisualsBase))),
        _passive = new(() => new(typeof(APassiveAbilityVisualsBase))), _effects = new(() => new(typeof(ATriggeredEffectVisualsBase)));

    /// <param name="unitId">The unit whose element the effects have, unless the ability has its own.</param>
    public static AActiveAbilityVisualsBase Get(ActiveAbilityType type, string unitId) =>
        Load(_active.Value.Find(type, unitId) ?? typeof(StyledAbilityVisuals), type.ToString(), Looks.Of(type.ToString()), unitId, (AActiveAbilityVisualsBase visuals) => visuals.AbilityType = type);

    /// <param name="caster">The acting unit; null without one.</param>
    public static APassiveAbilityVisualsBase Get(TriggeredAbilityType type, string unitId, AUnitView? caster = null) =>
        Load((type == TriggeredAbilityType.GuildBossRunAway && caster != null ? AGuildBossRunAwayVisuals.WayOf(caster) : null) ?? _passive.Value.Find(type, unitId) ?? typeof(StyledPassiveVisuals), type.ToString(), Looks.Of(type.ToString()), unitId, (APassiveAbilityVisualsBase visuals) => visuals.PassiveAbilityType = type);

    /// <summary>Returns visuals that belong to the board.</summary>
    public static T Get<T>() where T : AActiveAbilityVisualsBase => (T)Load<AActiveAbilityVisualsBase>(typeof(T), typeof(T).Name, new(), "", _ => { });

    /// <summary>Returns the visuals for the actions of an effect on others.</summary>
    public static APassiveAbilityVisualsBase GetOfEffect(EffectType type) =>
        Load(_passive.Value.Find(type, "") ?? typeof(StyledPassiveVisuals), type.ToString(), Looks.OfDeeds(type), "", (APassiveAbilityVisualsBase visuals) => visuals.OfEffect = type);

    /// <summary>Whether there is a definition for the actions of the effect on others.</summary>
    public static bool ShowsDeedsOf(EffectType type) => Looks.TryFind(type.ToString(), out _) || _passive.Value.Find(type, "") != null;

    public static ATriggeredEffectVisualsBase Get(EffectType type, string unitId) =>
        Load(_effects.Value.Find(type, unitId) ?? typeof(StyledEffectVisuals), type.ToString(), Looks.Of(type), unitId, (ATriggeredEffectVisualsBase visuals) => visuals.EffectType = type);

    public static bool HasOwnLook(EffectType type) => Looks.Of(type).Seen != null || _effects.Value.Find(type, "") != null;

    /// <summary>The classes that are used for abilities or effects of any unit.</summary>
    internal static IEnumerable<Type> ClassesInUse => [.. _active.Value.All, .. _passive.Value.All, .. _effects.Value.All, .. AGuildBossRunAwayVisuals.Ways];

    /// <summary>The lasting effects of some classes that show more than a light.</summary>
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
        // The usual element for effects on tiles is fire, but images of units are not burning ground.
        var usual = type.IsAssignableTo(typeof(PhantasmEffectVisuals)) ? Element.Psychic : type.IsAssignableTo(typeof(DefaultTileEffectVisuals)) ? Element.Fire : Element.Steel;
        var element = look.Element ?? (unitId != "" ? AbilityArt.ElementOf(unitId) : usual);
        // White light would be brighter than the unit in the dome.
        if (kind == "dome" && element == Element.Steel) element = Element.Energy;
        var kept = Templates.Of(World.Current);
        if (kept.TryGetValue((type, name, element), out var known) && known != null) return (T)known;
        // The template lies in an inactive object, so it never starts itself, but its copies are active.
        SceneObject holder = new("Visuals");
        holder.SetActive(false);
        SceneObject made = new(name);
        made.Transform.SetParent(holder.Transform, false);
        holder.KeepAcrossScenes = true;
        var visuals = (T)made.Add(type);
        if (visuals is IStyledVisuals styled) (styled.Name, styled.Element) = (name, element);
        setKey(visuals);
        visuals.SetArt(element);
        // The lasting effect on the unit. Most states have a mark on the unit already and need none.
        if (visuals is DefaultUnitEffectVisuals onUnit && UnitStates.StateOf(onUnit.EffectType) == null) onUnit.Effect ??= kind == "aura" ? AbilityArt.Glow(element) : AbilityArt.LastingEffect(kind, element, 0.7f);
        if (visuals is DefaultTileEffectVisuals onTile) onTile.Effect ??= AbilityArt.LastingEffect(AbilityArt.IsThreat(onTile.EffectType) ? "threat" : "sign", element, 1);
        kept[(type, name, element)] = visuals;
        return visuals;
    }

    /// <summary>The classes for one type: active abilities, passive abilities or effects.</summary>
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

        /// <summary>Finds the class. One for the given unit is preferred to one for all units.</summary>
        public Type? Find(Enum what, string unitId) => _told.GetValueOrDefault((what, unitId)) ?? _told.GetValueOrDefault((what, ""));
    }

    private static class Templates
    {
        private static readonly ConditionalWeakTable<World, Dictionary<(Type, string, Element), Component>> _all = [];

        public static Dictionary<(Type, string, Element), Component> Of(World world) => _all.GetOrCreateValue(world);
    }
}

/// <summary>Names the abilities or effects that a class shows.</summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true, Inherited = false)]
public sealed class ShowsAttribute : Attribute
{
    public ShowsAttribute(params ActiveAbilityType[] abilities) => What = [.. abilities];
    public ShowsAttribute(params TriggeredAbilityType[] abilities) => What = [.. abilities];

    /// <summary>For the visuals of a passive ability these are effects whose actions on others it shows.</summary>
    public ShowsAttribute(params EffectType[] effects) => What = [.. effects];

    public IReadOnlyList<Enum> What { get; }

    /// <summary>The unit to which the visuals are limited; empty for all units.</summary>
    public string Unit { get; init; } = "";
}

/// <summary>Visuals whose art is defined in the content under a name.</summary>
public interface IStyledVisuals
{
    string Name { get; set; }
    Element Element { get; set; }
}
