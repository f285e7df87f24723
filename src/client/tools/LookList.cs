/*
 * Turns the looks of the game's content into lines of text that stay equal as long as the looks
 * do. Find walks the units, the types of abilities and effects, the traits and the things, and
 * asks one LookDescription about their visuals and art. That class follows the objects by
 * reflection through Text and Fields, which call each other, and shortens long results to hashes.
 * Its two collections are shared by the whole list: one remembers finished objects, the other
 * holds those still being described, so that circles end.
 */
using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using Art;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// Lists the looks of all abilities, effects, traits, units and objects, one in each line. After a change of the way in which looks are made or found, the old and the new list can be compared.
/// </summary>
public static class LookList
{
    /// <summary>
    /// DeclaredOnly fits the loops below, which climb from a type to its base types. Each level
    /// gives just its own members, and so private fields of base classes are found too, which
    /// reflection does not return for a derived type.
    /// </summary>
    private const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>Returns the lines. Needs a world and the families of art.</summary>
    public static List<string> Find(GameContent content)
    {
        List<string> lines = [];
        LookDescription description = new();
        var units = ContentBattles.CreateUnitProgression(content, new UnitProgressionData());
        var known = content.Config.units;
        string[] ids = [.. known.lineup.Keys, .. known.npc.Keys, .. known.summons.Keys];
        // The units are made known before the first call of UnitArt.Look, here and in the visuals
        // below.
        UnitArt.Know([.. ids.Select(id => BattleConfigBuilder.GetUnitConfiguration(units.GetUnitOfAnyKind(id)))]);
        // The name of the material is written out, so a changed material can be read directly from
        // the line. Each model needs at least one skinned mesh, even if it is inactive.
        foreach (var id in ids) lines.Add($"unit {id}: {UnitArt.Look(id)} {UnitArt.Model(UnitArt.Look(id)).GetInChildren<SkinnedMeshRenderer>(inactive: true)[0].SharedMaterial?.Name}");

        // This unit shows whose element is taken for abilities that have none of their own.
        var somebody = Array.Find(ids, id => UnitArt.Look(id).Element == Element.Blood) ?? "";
        foreach (var type in Enum.GetValues<ActiveAbilityType>()) Add("active", type, unit => AbilityVisualsCatalog.Get(type, unit));
        foreach (var type in Enum.GetValues<TriggeredAbilityType>()) Add("passive", type, unit => AbilityVisualsCatalog.Get(type, unit));
        foreach (var type in Enum.GetValues<EffectType>())
        {
            Add("effect", type, unit => AbilityVisualsCatalog.Get(type, unit));
            lines.Add($"effect {type} does: {description.Of(AbilityVisualsCatalog.GetOfEffect(type))}");
            lines.Add($"effect {type} is: {UnitStates.StateOf(type)} of {UnitStates.ElementOf(type)}, harm {UnitStates.IsHarm(type)}, threat {AbilityArt.IsThreat(type)}, {BlowLook.Of(type)}, seen {Looks.Of(type).Seen}");
        }
        foreach (var trait in Enum.GetValues<UnitTrait>()) lines.Add($"trait {trait}: {description.Of(IconArt.Get("passive", trait.ToString()))}");
        // A thing gives two lines, one under its own name and one with "black " before it. Each
        // line has a hash for fire and one for steel, so a look that ignores the element shows the
        // same hash twice.
        foreach (var thing in PropArt.Names)
            foreach (var name in (string[])[thing, $"black {thing}"])
                lines.Add($"thing {name}: {PropArt.GestureOf(name)} {string.Join(' ', new[] { Element.Fire, Element.Steel }.Select(element => description.Of(PropArt.Get(name, element, Gesture.Fly))))}");
        return lines;

        // Writes three lines for a type: its icon, its visuals for no unit, and its visuals for
        // the unit found above. If the last two differ only in the element, the ability takes it
        // from its unit. Without such a unit, both lines are for nobody.
        void Add(string kind, Enum type, Func<string, AbilityVisualsActions> get)
        {
            var name = type.ToString();
            lines.Add($"{kind} {name}: icon {description.Of(IconArt.Get("active", name))}");
            foreach (var unit in (string[])["", somebody]) lines.Add($"{kind} {name} of {(unit == "" ? "nobody" : unit)}: {description.Of(get(unit))}");
        }
    }

    /// <summary>Describes a look by its most important parts and a hash of all values that are set. Names of classes are left out, as they are never seen.</summary>
    private sealed class LookDescription
    {
        /// <summary>
        /// Texts of finished objects, found by reference and not by equality, so two equal objects
        /// are described separately. Shared art is read and hashed just once.
        /// </summary>
        private readonly Dictionary<object, string> _known = new(ReferenceEqualityComparer.Instance);
        /// <summary>
        /// The objects on the path from the first one to the current one. Meeting one of them again
        /// means a circle.
        /// </summary>
        private readonly HashSet<object> _open = new(ReferenceEqualityComparer.Instance);

        public string Of(AbilityVisualsActions visuals)
        {
            StringBuilder text = new();
            var sound = "";
            // An overridden property appears once for each class that declares it, each time with
            // the value of the most derived one, as the getter is virtual.
            for (var type = visuals.GetType(); type != null && type != typeof(Behaviour); type = type.BaseType)
            {
                foreach (var property in type.GetProperties(Own).OrderBy(it => it.Name, StringComparer.Ordinal))
                {
                    // Only active and delayed abilities strike by themselves, so the others have no way of striking.
                    if (property.Name == nameof(Way) && visuals is APassiveAbilityVisualsBase and not DelayedAbilityVisuals) continue;
                    // What remains are properties with a virtual getter, and Element and Way even
                    // without one, provided that they hold a string, an element or an enum value.
                    if (property.GetMethod is not { IsVirtual: true } && property.Name is not (nameof(Element) or nameof(Way)) || property.PropertyType is var of && of != typeof(string) && of != typeof(Element) && !of.IsEnum) continue;
                    // Some properties need the units of a battle, and fail without them.
                    try
                    {
                        var value = property.GetValue(visuals);
                        text.Append(CultureInfo.InvariantCulture, $" {property.Name}={value}");
                        if (property.Name == "SoundName" && sound == "") sound = $"{value}";
                    }
                    catch (TargetInvocationException) { }
                }
            }
            if (visuals is IStyledVisuals styled) text.Append(CultureInfo.InvariantCulture, $" sounds like {AbilityArt.Sound(sound == "" ? styled.Name : sound, styled.Element).Name}");
            // The hash covers what the properties above do not show, so a line changes even if its
            // readable part stays the same.
            return text.Append(' ').Append(Hash(Text(visuals))).ToString().TrimStart();
        }

        public string Of(EngineObject? art) => art is null ? "nothing" : Hash(Text(art));

        private static string NameOf(Type type) => type.IsAssignableTo(typeof(AbilityVisualsActions)) ? "Visuals" : type.Name;
        private static string Hash(string text) => Hash(Encoding.UTF8.GetBytes(text));
        /// <summary>
        /// Keeps 16 of the 32 hex digits, enough to compare two lists by eye or by a diff.
        /// </summary>
        private static string Hash(ReadOnlySpan<byte> bytes) => Convert.ToHexStringLower(MD5.HashData(bytes))[..16];

        private string Text(object? value)
        {
            if (value is null) return "-";
            var type = value.GetType();
            // The invariant culture writes 0.5 with a point on each machine, so lists from
            // different machines can be compared.
            if (value is string || type.IsPrimitive || type.IsEnum || type.Namespace == "System.Numerics") return Convert.ToString(value, CultureInfo.InvariantCulture)!;
            // Only the type is named here, as following these would lead out of the look and into
            // the running program.
            if (value is Delegate or Type or MemberInfo or World) return type.Name;
            // This comes before the check for circles, so an object that is finished is never
            // taken for one that is still open.
            if (_known.TryGetValue(value, out var known)) return known;
            // Value types are left out, because each boxing makes a new object that could not be
            // recognised by reference.
            if (!type.IsValueType && !_open.Add(value)) return "above";
            var text = value switch
            {
                Texture texture => Hash(texture.ReadBytes()),
                Sprite picture => $"{picture.Area} {picture.Border} {Text(picture.Texture)}",
                Mesh mesh => Hash(MemoryMarshal.AsBytes(mesh.Vertices.AsSpan())) + Hash(MemoryMarshal.AsBytes(mesh.Colors.AsSpan())) + Hash(MemoryMarshal.AsBytes(mesh.Triangles.AsSpan())),
                SceneObject tree => $"{tree.Name} {tree.ActiveSelf} {tree.Transform.LocalPosition} {tree.Transform.LocalRotation} {tree.Transform.LocalScale} ({string.Join(' ', tree.Get<Component>() is null ? [] : Parts(tree).Select(Fields))}) "
                    + $"[{string.Join(' ', tree.Transform.Select(child => Text(child.SceneObject)))}]",
                Component part => _open.Contains(part.SceneObject) ? Fields(part) : $"{NameOf(type)} in {Text(part.SceneObject)}",
                IEnumerable many => $"[{string.Join(' ', many.Cast<object?>().Select(Text))}]",
                _ => Fields(value),
            };
            if (type.IsValueType) return text;
            _open.Remove(value);
            // Texts of up to 64 characters stay readable. Longer ones become a type name and a
            // hash, so the text of an outer object does not grow with all that lies below it.
            return _known[value] = text.Length > 64 ? $"{NameOf(type)} {Hash(text)}" : text;
        }

        /// <summary>
        /// GetInChildren also returns the parts of the children, which the tree's case describes on
        /// their own. The Transform is left out because that case writes its position, rotation and
        /// scale itself.
        /// </summary>
        private static IEnumerable<Component> Parts(SceneObject tree) => tree.GetInChildren<Component>(inactive: true).Where(part => part.SceneObject == tree && part is not Transform);

        /// <summary>
        /// Writes the values of an object level by level. Parts and other engine objects show only
        /// what can be set from outside; plain objects and materials show all their fields, private
        /// ones included.
        /// </summary>
        private string Fields(object value)
        {
            // The colours of materials are not fields, so materials are described as a whole.
            var isPart = value is EngineObject and not Material;
            StringBuilder text = new(NameOf(value.GetType()));
            for (var type = value.GetType(); type != null && type != typeof(object) && type != typeof(EngineObject); type = type.BaseType)
            {
                // An engine object may have classes of both kinds in its line of base types. Those
                // of the engine give properties, those of the game give fields that are public or
                // marked as settings.
                var isOfEngine = type.Assembly == typeof(EngineObject).Assembly;
                foreach (var field in type.GetFields(Own))
                    if (!isPart || !isOfEngine && (field.IsPublic || field.IsDefined(typeof(SettingAttribute)))) text.Append(CultureInfo.InvariantCulture, $" {field.Name}={Text(field.GetValue(value))}");
                if (!isPart || !isOfEngine) continue;
                // Only properties that can be both read and set publicly count, as the others are
                // results or inner state. Indexers are skipped because they cannot be read without
                // an argument.
                foreach (var property in type.GetProperties(Own))
                    if (property is { GetMethod.IsPublic: true, SetMethod.IsPublic: true } && property.GetIndexParameters().Length == 0 && property.PropertyType != typeof(Transform))
                        text.Append(CultureInfo.InvariantCulture, $" {property.Name}={Text(property.GetValue(value))}");
            }
            return text.ToString();
        }
    }
}
