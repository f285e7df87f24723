namespace KalnClient;

/// <summary>Every language that the game knows.</summary>
public sealed class LocalizationManifest
{
    public List<SupportedLanguage> SupportedLanguages = [];

    /// <summary>Those that players may choose.</summary>
    public List<SupportedLanguage> GetIngameLanguages() => SupportedLanguages.FindAll(language => language.IncludeInGame);
}

public sealed class SupportedLanguage
{
    public string LanguageCode = "";
    public string LanguageCodeForSupportUrl = "";
    public string LanguageName = "";
    public string LanguageNameInItsOwnLocalFormat = "";
    public bool IncludeInGame = true;

    /// <summary>A file of the game's fonts, for letters that the others lack or that look different in this language. Most need none.</summary>
    public string FontOverwriteAssetName = "";

    /// <summary>Empty where there is no such page.</summary>
    public string TermsOfServiceUrl = "", PrivacyPolicyUrl = "";
}
