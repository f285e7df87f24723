namespace Engine;

public interface ITermParameters
{
    string? Get(string name);
}

/// <summary>Holds parameters for the label on its object.</summary>
public sealed class TermParameters : Behaviour, ITermParameters
{
    public string? Get(string name) => throw Missing.Member();
    public void Set(string name, string value, bool translate = false) => throw Missing.Member();
}

public sealed class TermTable : Asset
{
    public string Language { get; set; } = "";
    public Dictionary<string, string> Texts { get; } = [];
}

public enum PluralKind
{
    Zero,
    One,
    Two,
    Few,
    Many,
    Other,
}

/// <summary>Translated texts. Plain look-ups leave global parameters alone.</summary>
public static class Terms
{
    public static string Language { get => throw Missing.Member(); set => throw Missing.Member(); }
    public static string DeviceLanguage => throw Missing.Member();
    public static List<ITermParameters> Providers => throw Missing.Member();

    /// <summary>Comes before the labels translate again, so that fonts can change first.</summary>
    public static event Action<string> LanguageSwitched { add => throw Missing.Member(); remove => throw Missing.Member(); }

    public static void Start(TermTable table) => throw Missing.Member();
    public static void Release(TermTable table) => throw Missing.Member();
    public static bool Has(string key) => throw Missing.Member();
    public static bool TryGet(string key, out string text, bool globals = false) => throw Missing.Member();
    public static PluralKind Plural(string language, int amount) => throw Missing.Member();
}

/// <summary>A text written into the label by hand stays until the next translation.</summary>
public sealed class Localize : Behaviour
{
    public string Term { get => throw Missing.Member(); set => throw Missing.Member(); }
    public bool AllowParameters { get => throw Missing.Member(); set => throw Missing.Member(); }
    public TextLabel Label { get => throw Missing.Member(); set => throw Missing.Member(); }
    public void Refresh() => throw Missing.Member();
}
