namespace Engine;

/// <summary>Small values that outlive the program.</summary>
public static class Preferences
{
    public static string? Get(string key) => throw Missing.Member();
    public static int GetInt(string key, int or = 0) => throw Missing.Member();
    public static float GetFloat(string key, float or = 0) => throw Missing.Member();
    public static void Set(string key, string? value) => throw Missing.Member();
    public static void DeleteAll() => throw Missing.Member();
    public static void Save() => throw Missing.Member();
}
