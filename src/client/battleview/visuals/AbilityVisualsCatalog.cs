using System.Reflection;
using System.Runtime.CompilerServices;
using Art;
using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>
/// Visuals for models that bring none. The class that is named after an ability or effect shows it, with "Visuals" at the end; a new class is found by its
/// name alone. For all others there are looks that follow from the name and from what happens.
/// </summary>
internal static class AbilityVisualsCatalog
{
    private static readonly string[] _endings = ["EffectVisuals", "AbilityVisuals", "Visuals", "Visual"], _struck = ["Hit", "Impact", "Damage", "Explo"];

    /// <summary>Classes whose names tell less than what they show.</summary>
    private static readonly Dictionary<string, string> _otherNames = new()
    {
        [nameof(TriggeredAbilityType.GuildBossRunAway)] = nameof(GuildBossRunAwayWarpfireVisuals),
        [nameof(TriggeredAbilityType.SolarAtomizer_PendingAttack)] = nameof(SolarAtomizer_AttackVisuals),
        [nameof(EffectType.Catalyst_ExtraArmor_Effect)] = nameof(CatalystEffectVisuals),
        [nameof(EffectType.Catalyst_ExtraBlockDamage_Effect)] = nameof(CatalystEffectVisuals),
        [nameof(EffectType.Catalyst_ExtraBlockChance_Effect)] = nameof(CatalystEffectVisuals),
        [nameof(EffectType.BrunhalRocketLauncher_PendingTarget)] = nameof(BrunhalRocketLauncher_EffectVisuals),
        [nameof(EffectType.BrunhalRocketLauncher_SpottedTarget)] = nameof(BrunhalRocketLauncher_EffectVisuals),
        [nameof(EffectType.VisionsOfHeresy_ExtraPierceMelee)] = nameof(VisionsOfHeresyEffectVisuals),
        [nameof(EffectType.VisionsOfHeresy_ExtraPierceRanged)] = nameof(VisionsOfHeresyEffectVisuals),
        [nameof(EffectType.EnvValkyrieStrike)] = nameof(ValkyrieStrike_EffectVisuals),
        [nameof(EffectType.ValkyrieStrike_Effect)] = nameof(ValkyrieStrike_EffectVisuals),
        [nameof(EffectType.MartialSuperiority_Visual)] = nameof(MartialSuperiorityEffectVisuals),
        [nameof(EffectType.MomentShackle_ExtraBlockChance)] = nameof(MomentShackleEffectVisuals),
        [nameof(EffectType.MomentShackle_ExtraBlockDamage)] = nameof(MomentShackleEffectVisuals),
        [nameof(EffectType.MomentShackle_Attack)] = nameof(MomentShackleEffectVisuals),
        [nameof(EffectType.FlarretsStrike_TeleportingIn)] = nameof(FlarretsStrikeEffectVisuals),
        [nameof(EffectType.FuelledByFury_ExtraDamage)] = nameof(FuelledByFuryDamageEffectVisuals),
        [nameof(EffectType.WeakerRearArmourOwner)] = nameof(WeakerRearArmourOwnerEffectVisuals),
        [nameof(EffectType.FearedInterrogator_Owner)] = nameof(FearedInterrogatorEffectOwnerVisuals),
        [nameof(EffectType.FearedInterrogator_Target)] = nameof(FearedInterrogatorEffectVisuals),
        [nameof(EffectType.CallGnawerSwarms_PendingSummon)] = nameof(CallGnawerSwarms_PendingSpawn_EffectVisuals),
        [nameof(EffectType.GunnersKillOnSight_MarkedTile)] = nameof(GunnerKillOnSight_MarkEffectVisuals),
        [nameof(EffectType.NeedsMorePokka_PendingTarget)] = nameof(NeedsMorePokka_EffectVisuals),
        [nameof(EffectType.NeedsMorePokka_PendingAttack)] = nameof(NeedsMorePokka_EffectVisuals),
        [nameof(EffectType.TargetingProtocols_PendingAttack)] = nameof(TargetingProtocols_EffectVisuals),
        [nameof(EffectType.FightingRetreatHitReduction)] = nameof(FightingRetreatEffectVisuals),
        [nameof(EffectType.TimeFlux_Revive)] = nameof(TimeFluxEffectVisual),
        [nameof(EffectType.EchoesFromTheVoid_Revive)] = nameof(PhantasmEffectVisuals),
        [nameof(EffectType.WrathfulDevotionKilled_Visual)] = nameof(WrathfulDevotionEffectVisuals),
        [nameof(EffectType.WrathfulDevotionTeleported_Visual)] = nameof(WrathfulDevotionEffectVisuals),
        [nameof(EffectType.TunnelingHorror_PendingSummon)] = nameof(TunnelingHorror_PendingSpawn_EffectVisuals),
    };

    private static readonly Lazy<Dictionary<string, Type>> _active = new(() => FindClasses<AActiveAbilityVisualsBase>()),
        _passive = new(() => FindClasses<APassiveAbilityVisualsBase>()), _effects = new(() => FindClasses<ATriggeredEffectVisualsBase>());

    /// <param name="unitId">Whose element the effects have, unless the ability's name tells another.</param>
    public static AActiveAbilityVisualsBase Get(ActiveAbilityType type, string unitId) =>
        Load(Find(_active.Value, type.ToString()) ?? typeof(StyledAbilityVisuals), type.ToString(), unitId, (AActiveAbilityVisualsBase visuals) => visuals.AbilityType = type);

    public static APassiveAbilityVisualsBase Get(TriggeredAbilityType type, string unitId) =>
        Load(Find(_passive.Value, type.ToString()) ?? typeof(StyledPassiveVisuals), type.ToString(), unitId, (APassiveAbilityVisualsBase visuals) => visuals.PassiveAbilityType = type);

    /// <summary>For visuals that belong to the board.</summary>
    public static T Get<T>() where T : AActiveAbilityVisualsBase => (T)Load<AActiveAbilityVisualsBase>(typeof(T), typeof(T).Name, "", _ => { });

    /// <summary>For what an effect does to others.</summary>
    public static APassiveAbilityVisualsBase GetOfEffect(EffectType type) =>
        Load(Find(_passive.Value, type.ToString()) ?? typeof(StyledPassiveVisuals), type.ToString(), "", (APassiveAbilityVisualsBase _) => { });

    public static ATriggeredEffectVisualsBase Get(EffectType type, string unitId) =>
        Load(Find(_effects.Value, type.ToString()) ?? typeof(StyledEffectVisuals), type.ToString(), unitId, (ATriggeredEffectVisualsBase visuals) => visuals.EffectType = type);

    private static string LastingKind(Type visuals) =>
        visuals == typeof(WrathfulDevotionEffectVisuals) || visuals == typeof(SereneUnifierStormOfFireEffectVisuals) ? "blaze"
        : EffectArt.KindOf(visuals.Name) is var kind && kind is "dome" or "shadow" ? kind : "aura";

    private static Type? Find(Dictionary<string, Type> classes, string name) => classes.GetValueOrDefault(KeyOf(_otherNames.GetValueOrDefault(name, name)));

    private static T Load<T>(Type type, string name, string unitId, Action<T> setKey) where T : AbilityVisualsActions
    {
        var kind = LastingKind(type);
        var element = EffectArt.ElementOf(name, unitId != "" ? AbilityArt.ElementOf(unitId) : type.IsAssignableTo(typeof(DefaultTileEffectVisuals)) ? Element.Fire : Element.Steel);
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
        if (visuals is DefaultUnitEffectVisuals onUnit && UnitStates.StateOf(onUnit.EffectType) == null) onUnit.Effect ??= AbilityArt.LastingEffect(kind, element, 0.7f);
        if (visuals is DefaultTileEffectVisuals onTile) onTile.Effect ??= AbilityArt.LastingEffect("sign", element, 0.9f);
        if (visuals is TimeFluxEffectVisual time) time.flowEffect ??= AbilityArt.LastingEffect("flow", element, 1);
        if (visuals is GrimRetributionCounterAttackEffectVisuals grim) grim.WeaponGlow ??= AbilityArt.LastingEffect("blaze", element, 0.3f);
        // What an effect shows stays as long as the effect does; what it strikes with does not.
        if (visuals is ATriggeredEffectVisualsBase)
            foreach (var field in type.GetFields())
                if (field.FieldType == typeof(SceneObject) && field.GetValue(visuals) is null && field.GetCustomAttribute<FromViewAttribute>() is { Optional: false }
                    && !Array.Exists(_struck, word => field.Name.Contains(word, StringComparison.OrdinalIgnoreCase))) field.SetValue(visuals, AbilityArt.LastingEffect(kind, element, 0.7f));
        EffectArt.FillFields(visuals, element.ToString());
        kept[(type, name, element)] = visuals;
        return visuals;
    }

    private static Dictionary<string, Type> FindClasses<T>()
    {
        Dictionary<string, Type> found = [];
        foreach (var type in typeof(T).Assembly.GetTypes())
        {
            if (type.IsAbstract || !type.IsSubclassOf(typeof(T)) || type.Name.StartsWith("Styled", StringComparison.Ordinal)) continue;
            found.TryAdd(KeyOf(type.Name), type);
        }
        return found;
    }

    private static string KeyOf(string name)
    {
        var ending = Array.Find(_endings, ending => name.EndsWith(ending, StringComparison.Ordinal)) ?? "";
        return name[..^ending.Length].Replace("_", "");
    }

    private static class Templates
    {
        private static readonly ConditionalWeakTable<World, Dictionary<(Type, string, Element), Component>> all = [];

        public static Dictionary<(Type, string, Element), Component> Of(World world) => all.GetOrCreateValue(world);
    }
}

/// <summary>Visuals whose look follows from a name.</summary>
public interface IStyledVisuals
{
    string Name { get; set; }
    Element Element { get; set; }
}
