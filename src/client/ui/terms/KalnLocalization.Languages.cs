using System.Runtime.CompilerServices;
using Engine;
using KalnCore;

namespace KalnClient;

public static partial class KalnLocalization
{
    /// <summary>The language of the game. Until the player chooses one, it is that of the device if the game supports it.</summary>
    public static class Languages
    {
        public delegate void HandleOnLanguageChanged(string previousLanguageCode, string newLanguageCode);
        private const string SavedLanguageKey = "kaln.localization.currentLangueCode", DesktopTag = "[PC]";
        private static readonly ConditionalWeakTable<World, State> _states = [];
        private static State Now => _states.GetValue(World.Current, _ => new());

        /// <summary>Called when all texts are in the new language.</summary>
        public static event HandleOnLanguageChanged OnLanguageChanged { add => Now.Changed += value; remove => Now.Changed -= value; }

        /// <summary>Loads the texts at the start of the game.</summary>
        /// <param name="folder">The folder with the game's content.</param>
        /// <param name="language">The language; null for the one that the player has chosen.</param>
        /// <param name="english">The English texts, if they were loaded already.</param>
        public static void Init(string folder, string? language = null, TermTable? english = null)
        {
            (Now.Folder, Now.IsGiven) = (folder, language != null);
            var code = language ?? GetCurrentSupportedLanguageCode();
            Start(code == english?.Language ? english : Read(code) ?? english ?? ContentTexts.Read(folder));
            // The device's language is saved at the first start, so that a later change of the device does not change the game.
            if (language == null) Preferences.Set(SavedLanguageKey, Terms.Language);
        }

        /// <summary>Whether the language was given at the start of the program. That of the account is then used from the next start on.</summary>
        public static bool IsGiven => Now.IsGiven;

        /// <summary>The saved language, even if it is not offered any more, or else that of the device.</summary>
        public static string GetCurrentSupportedLanguageCode() => Preferences.Get(SavedLanguageKey) is { Length: > 0 } saved ? saved : GetDeviceDefaultLanguageCode();

        public static bool IsCurrentLanguageDeviceDefault() => GetDeviceDefaultLanguageCode() == Terms.Language;
        public static List<string> GetSupportedLanguageCodes() => GetSupportedLanguages().ConvertAll(language => language.LanguageCode);
        public static List<SupportedLanguage> GetSupportedLanguages() => Now.Languages ??= ContentTexts.ReadManifest(Now.Folder).GetIngameLanguages();
        public static string GetTermsOfServiceUrl() => (Current() ?? Current(ContentTexts.English))?.TermsOfServiceUrl ?? "";
        public static string GetPrivacyPolicyUrl() => (Current() ?? Current(ContentTexts.English))?.PrivacyPolicyUrl ?? "";
        public static string GetCurrentSupportedLanguageCodeForSupportUrl() => (Current() ?? GetSupportedLanguages().FirstOrDefault())?.LanguageCodeForSupportUrl ?? ContentTexts.English;

        /// <summary>Changes the language at once. If its texts can't be loaded nothing changes.</summary>
        /// <param name="onFinished">Called in any case.</param>
        public static void ChangeLanguage(string languageCode, Action? onFinished = null)
        {
            var previous = Terms.Language;
            if (languageCode == previous) KalnViewLogger.Log($"Trying to switch to language {languageCode} but it's loaded already", LogTopic.Localization, LogLevel.Info);
            else if (Read(languageCode) is { } table)
            {
                KalnViewLogger.Log($"Switching from language {previous} to {languageCode}", LogTopic.Localization, LogLevel.Info);
                Start(table);
                Now.IsGiven = false;
                Preferences.Set(SavedLanguageKey, languageCode);
                Preferences.Save();
                Now.Changed?.Invoke(previous, languageCode);
            }
            onFinished?.Invoke();
        }

        /// <summary>Chooses the desktop's version in texts such as "Tap[PC]Click".</summary>
        public static void PostProcessLanguageSource(TermTable languageSource)
        {
            foreach (var (term, text) in languageSource.Texts.Where(it => it.Value.Contains("[PC", StringComparison.OrdinalIgnoreCase)).ToList())
            {
                var chosen = languageSource.Texts[term] = SelectPlatform(text, index: 1);
                if (chosen.Contains("[pc]", StringComparison.Ordinal) || chosen.Contains("[Pc", StringComparison.Ordinal)) Log.Write(LogKind.Error, $"Invalid platform tag in {chosen}");
            }
        }

        /// <returns>The part with this index, or the last one when there are fewer.</returns>
        public static string SelectPlatform(string text, int index)
        {
            var parts = text.Split(DesktopTag);
            return parts[Math.Min(index, parts.Length - 1)];
        }

        /// <summary>Loads the texts from another folder from now on.</summary>
        /// <returns>Whether the texts may have changed.</returns>
        internal static bool Follow(string folder)
        {
            if (folder == Now.Folder) return false;
            (Now.Folder, Now.Languages) = (folder, null);
            if (Read(Terms.Language) is { } table) Start(table);
            return true;
        }

        /// <summary>Replaces the texts by newer ones of the same language.</summary>
        internal static void Take(TermTable table)
        {
            if (table.Language == Terms.Language) Start(table);
        }

        /// <summary>Replaces the table of texts. There is always exactly one.</summary>
        private static void Start(TermTable table)
        {
            var before = Now.Table;
            Now.Table = table;
            if (before != null) Terms.Release(before);
            Font.Fallbacks.Clear();
            // Only the file name is used, as the content comes from a server and must not load other files than the game's fonts.
            if (Current(table.Language)?.FontOverwriteAssetName is { Length: > 0 } font) Font.Fallbacks.Add(Font.Load(Path.GetFileName(font)));
            Terms.Start(table);
            Terms.Language = table.Language;
        }

        private static TermTable? Read(string code)
        {
            try
            {
                // The manifest is checked first, as a missing table would look like damaged content, which is then downloaded again.
                if (!ContentTexts.ReadManifest(Now.Folder).SupportedLanguages.Exists(language => language.LanguageCode == code))
                {
                    KalnViewLogger.Log($"There is no language {code}", LogTopic.Localization, LogLevel.Error);
                    return null;
                }
                return ContentTexts.Read(Now.Folder, code);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException or Newtonsoft.Json.JsonException)
            {
                KalnViewLogger.Log($"The texts of the language {code} cannot be read: {e.Message}", LogTopic.Localization, LogLevel.Error);
                return null;
            }
        }

        private static string GetDeviceDefaultLanguageCode()
        {
            var codes = GetSupportedLanguageCodes();
            return codes.Contains(Terms.DeviceLanguage) ? Terms.DeviceLanguage : codes.FirstOrDefault() ?? ContentTexts.English;
        }

        private static SupportedLanguage? Current(string? code = null) => GetSupportedLanguages().Find(language => language.LanguageCode == (code ?? Terms.Language));

        private sealed class State
        {
            public string Folder = Path.GetDirectoryName(ContentFolder.Of("game"))!;
            public bool IsGiven;
            public HandleOnLanguageChanged? Changed;
            public TermTable? Table;
            public List<SupportedLanguage>? Languages;
        }
    }
}
