/*
 * Holds the data of the news feed and of the home screen's headlines, most of it read from JSON. A
 * Newsfeed carries its posts, and a BlogPost keeps its dates as text and parses them when they are
 * first asked for. A headline's data can have several shapes, so HeadlineDataConverter looks at
 * the JSON's "type" and picks the class to fill. NewsfeedTypeExtensions translates between feed
 * types and their names in both directions.
 */
using System.Globalization;
using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnMeta;

/// <summary>The news of one feed.</summary>
public class Newsfeed
{
    public string? manifestHash;
    public Dictionary<string, List<string>>? themes;
    public List<BlogPost>? posts;
}

public class BlogPost
{
    public string entryId = "";
    public string? publishDate;
    public string? headlineUntilDate;
    public string? title;
    public bool isHeadline;
    public string? mainImageFileName;
    public string? mainBodyFileName;
    public string? description;
    public List<string>? resources;

    /// <summary>
    /// Each caches the parsed form of the text field of the same name. The text is parsed at the
    /// first read, so set it before that; a later change to it is not picked up. An unreadable date
    /// is cached too, as DateTime.MinValue.
    /// </summary>
    private DateTime? _publishDate, _headlineUntilDate;

    [JsonIgnore] public DateTime PublishDateParsed => _publishDate ??= Parse(publishDate);
    [JsonIgnore] public DateTime HeadlineUntilDateParsed => _headlineUntilDate ??= Parse(headlineUntilDate);

    /// <summary>
    /// Ask this before using HeadlineUntilDateParsed: with no date that gives DateTime.MinValue,
    /// which looks like a headline that ended long ago.
    /// </summary>
    public bool HasHeadlineDate() => !string.IsNullOrEmpty(headlineUntilDate);

    /// <summary>A date that can't be read counts as a very old one, so that the other posts can still be read.</summary>
    private static DateTime Parse(string? date) =>
        DateTime.TryParse(date, CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal | DateTimeStyles.AssumeUniversal, out var parsed) ? parsed : DateTime.MinValue;
}

public static class NewsfeedTypeExtensions
{
    /// <summary>
    /// Both directions of the translation use these, so a name from GetName is understood by
    /// TryParse. The match is case-sensitive.
    /// </summary>
    private const string Production = "SNAPSHOT", Preview = "PREVIEW";

    /// <summary>Null for a feed that this version does not know.</summary>
    public static NewsfeedType? TryParse(string? typeName) => typeName switch
    {
        Production => NewsfeedType.Production,
        Preview => NewsfeedType.Preview,
        _ => null,
    };

    public static string GetName(this NewsfeedType type) => type switch
    {
        NewsfeedType.Production => Production,
        NewsfeedType.Preview => Preview,
        _ => throw new ArgumentOutOfRangeException(nameof(type)),
    };
}

public class HeadlinesDTO
{
    public List<HeadlineDTO>? items;
}

/// <summary>A line on the home screen.</summary>
public class HeadlineDTO
{
    public string? headline;
    public string? subheadline;
    public HeadlineCategory category;
    public HeadlineCondition? condition;
    /// <summary>
    /// The converter is needed because Json.NET can't create an instance of an interface by itself.
    /// </summary>
    [JsonConverter(typeof(HeadlineDataConverter))] public IHeadlineData? data;
    public string? name;
    public bool includeInBaseGame;
}

public class HeadlineCondition
{
    public HeadlineConditionType type;
    public string? value;
}

public enum HeadlineConditionType;

public enum ActionableType;

/// <summary>What a tap on a headline does.</summary>
public interface IHeadlineData
{
    HeadlineType type { get; }
}

public class NewsItemData : IHeadlineData
{
    public HeadlineType type { get; set; } = HeadlineType.news;
    public string? body;
}

public class ActionableItemData : IHeadlineData
{
    public HeadlineType type { get; set; } = HeadlineType.actionable;
    public ActionableType action;
}

/// <summary>Opens a post of the news.</summary>
public class DoduvAdoHeadlineData(string entryId) : IHeadlineData
{
    public string entryId = entryId;
    public HeadlineType type => HeadlineType.doduvAdo;
}

public sealed class HeadlineDataConverter : JsonConverter
{
    public override bool CanConvert(Type objectType) => typeof(IHeadlineData).IsAssignableFrom(objectType);

    public override object? ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer)
    {
        // A JSON null is a headline without data, not an error.
        if (reader.TokenType == JsonToken.Null) return null;
        // The name must match the enum's in case too: "news" gives a NewsItemData, while "News" or
        // a missing type is refused with an exception. A doduvAdo headline is refused as well,
        // since that class is made in code from an entryId.
        return JsonTree.Read(reader, serializer, json => Enum.TryParse((string?)json["type"], out HeadlineType type) ? type switch
        {
            HeadlineType.news => new NewsItemData(),
            HeadlineType.actionable => new ActionableItemData(),
            _ => throw Refuse(json),
        } : throw Refuse(json));

        JsonSerializationException Refuse(JObject json) => new($"{reader.Path}: there is no headline of the type '{json["type"]}'");
    }

    /// <summary>Headlines are only read from the server, so nothing has to be written.</summary>
    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer) => writer.WriteNull();
}
