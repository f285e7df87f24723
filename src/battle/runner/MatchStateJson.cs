/*
 * Serializes a battle by reflection: entities with their components, then the entity ids in each
 * pool. Write hands an anonymous object to Json.NET, and FieldResolver picks the members of
 * components while other types keep the default rules. The order in which the state returns
 * entities, components and pool members shows up in the text, so it matters when two texts are
 * compared.
 */
using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace KalnBattle;

/// <summary>Writes the whole state of a battle as text. Equal battles give equal texts.</summary>
public static class MatchStateJson
{
    /// <summary>
    /// An object that refers back to one still being written is left out, where Json.NET would
    /// otherwise throw.
    /// </summary>
    private static readonly JsonSerializerSettings _settings = new() { ContractResolver = new FieldResolver(), ReferenceLoopHandling = ReferenceLoopHandling.Ignore };

    /// <summary>
    /// ToDictionary throws if an entity has two components with the same type name.
    /// </summary>
    public static string Write(IMatchState state) => JsonConvert.SerializeObject(
        new
        {
            Entities = state.GetAllWith<EntityComponent>().Select(entity => new
            {
                entity.Id,
                Components = entity.GetComponents().ToDictionary(component => component.GetType().Name),
            }),
            Pools = Enum.GetValues<EntityPool>().ToDictionary(pool => pool, pool => state.GetPool(pool).Select(entity => entity.Id)),
        },
        _settings);

    /// <summary>Writes all stored fields of components, including private ones, but no calculated properties.</summary>
    private sealed class FieldResolver : DefaultContractResolver
    {
        protected override List<MemberInfo> GetSerializableMembers(Type objectType)
        {
            if (!typeof(IComponent).IsAssignableFrom(objectType)) return base.GetSerializableMembers(objectType);
            List<MemberInfo> fields = [];
            // GetFields does not return private fields of base classes, so each level is asked for
            // its own; DeclaredOnly keeps inherited public and protected fields from appearing
            // twice.
            for (var type = objectType; type != null; type = type.BaseType)
            {
                fields.AddRange(type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly));
            }
            return fields;
        }

        protected override JsonProperty CreateProperty(MemberInfo member, MemberSerialization memberSerialization)
        {
            var property = base.CreateProperty(member, memberSerialization);
            // Json.NET treats non-public fields as unreadable by default and would skip them.
            if (typeof(IComponent).IsAssignableFrom(member.DeclaringType)) property.Readable = true;
            return property;
        }
    }
}

/// <summary>Writes a match state as a part of other JSON.</summary>
public sealed class MatchStateConverter : JsonConverter<IMatchState>
{
    public override void WriteJson(JsonWriter writer, IMatchState? value, JsonSerializer serializer)
    {
        if (value == null) writer.WriteNull();
        else writer.WriteRawValue(MatchStateJson.Write(value));
    }

    public override IMatchState ReadJson(JsonReader reader, Type objectType, IMatchState? existingValue, bool hasExistingValue, JsonSerializer serializer) =>
        throw new NotSupportedException();
}
