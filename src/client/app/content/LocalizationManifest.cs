namespace KalnClient;

/// <summary>The list of all languages in the game.</summary>
public sealed class LocalizationManifest
{
    public List<SupportedLanguage> SupportedLanguages = [];

    /// <summary>The languages that players can choose.</summary>
    public List<SupportedLanguage> GetIngameLanguages() => SupportedLanguages.FindAll(language => language.IncludeInGame);
}

public sealed class SupportedLanguage
{
    public string LanguageCode = "";
    public string LanguageCodeForSupportUrl = "";
    public string LanguageName = "";
    public string LanguageNameInItsOwnLocalFormat = "";
    public bool IncludeInGame = true;

    /// <summary>An additional font for letters that the usual ones don't have, or that look different in this language. Most languages need none.</summary>
    public string FontOverwriteAssetName = "";

    /// <summary>The addresses; empty if there is no such page.</summary>
    public string TermsOfServiceUrl = "", PrivacyPolicyUrl = "";
}
