using System.Text.Json.Serialization;

namespace Kaln.Breaks;

/// <param name="Reached">The changes whose places it comes to, each as its distance from the one before.</param>
/// <param name="Fault">Of a test that fails without any change.</param>
internal sealed record Test(string Program, string Id, string Name, int Milliseconds = 0, string Reached = "", string? Fault = null)
{
    /// <summary>Rows of a theory share it.</summary>
    [JsonIgnore] public string Method { get; } = Name.Split('(')[0];

    public static string Write(int[] changes)
    {
        Array.Sort(changes);
        return string.Join(',', changes.Select((it, i) => i == 0 ? it : it - changes[i - 1]));
    }

    public IEnumerable<int> ReadReached()
    {
        var last = 0;
        foreach (var distance in Reached.Split(',', StringSplitOptions.RemoveEmptyEntries)) yield return last += int.Parse(distance);
    }
}
