namespace Engine;

/// <summary>A zip archive whose index.json leads from asset names to files, or to recipes with arguments.</summary>
public sealed class Package : EngineObject
{
    internal Package() { }

    public static Package? Open(string path) => throw Missing.Member();
    public static void OpenAsync(string path, Action<Package?> done) => throw Missing.Member();

    public T? Load<T>(string name) where T : EngineObject => throw Missing.Member();
    public void LoadAsync<T>(string name, Action<T?> done) where T : EngineObject => throw Missing.Member();
    public IReadOnlyList<string> Names => throw Missing.Member();
    public void Close(bool withAssets) => throw Missing.Member();
}

public static class BuiltIn
{
    public static T? Load<T>(string name) where T : EngineObject => throw Missing.Member();
}
