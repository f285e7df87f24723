namespace KalnMeta;

/// <summary>A named filter of the configuration: all its parts must match.</summary>
public class FiltersConfig
{
    public List<FilterConfig> filters = [];

    public bool Match(IReadOnlyCollection<string>? tags, IReadOnlyCollection<KeyValuePair<string, int>>? properties) =>
        filters.TrueForAll(filter => filter.Match(tags, properties));

    public override string ToString() => string.Join(" && ", filters);
}

/// <summary>A condition that matches when any of its tags or numbers does.</summary>
public class FilterConfig
{
    public List<string>? tags;
    public List<FilterIntProperty>? ints;
    public bool invert;

    /// <summary>Without tags and numbers to look at, the filter never matches, inverted or not.</summary>
    public bool Match(IReadOnlyCollection<string>? otherTags, IReadOnlyCollection<KeyValuePair<string, int>>? properties) =>
        (otherTags != null || properties != null) && (MatchTags(otherTags) >= 0 || MatchProperties(properties) >= 0) != invert;

    /// <returns>The index of the first tag that matches, ignoring case, or -1.</returns>
    public int MatchTags(IReadOnlyCollection<string>? otherTags) =>
        tags == null || otherTags == null ? -1 : tags.FindIndex(tag => otherTags.Contains(tag, StringComparer.OrdinalIgnoreCase));

    /// <returns>The index of the first number that matches, or -1.</returns>
    public int MatchProperties(IReadOnlyCollection<KeyValuePair<string, int>>? properties) =>
        ints == null || properties == null ? -1 : ints.FindIndex(range => properties.Any(property => range.Match(property.Key, property.Value)));

    public override string ToString() => $"{(invert ? "!" : "")}{string.Join(" || ", tags ?? [])}{string.Join(" || ", ints ?? [])}";
}

/// <summary>A range of a number. Without bounds it matches nothing.</summary>
public class FilterIntProperty
{
    public string? property;
    public int? min;
    public int? max;

    public bool Match(string otherProperty, int value) => property == otherProperty && MatchValue(value);
    public bool MatchValue(int value) => (min != null || max != null) && value >= (min ?? value) && value <= (max ?? value);

    public override string ToString() => $"{property}{(min != null ? $" min: {min}" : "")}{(max != null ? $" max: {max}" : "")}";
}
