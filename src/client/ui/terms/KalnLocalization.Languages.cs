using System.Runtime.CompilerServices;
using Engine;
using KalnCore;

namespace KalnClient;

public static partial class KalnLocalization
{
    /// <summary>Which language the game speaks. Until the player chooses one it is that of the device, if the game knows it.</summary>
    public static class Languages
    {
        public delegate void HandleOnLanguageChanged(string previousLanguageCode, string newLanguageCode);
        private const string SavedLanguageKey = "kaln.localization.currentLangueCode", DesktopTag = "[PC]";
        private static readonly ConditionalWeakTable<World, State> _states = [];
        private static State Now => _states.GetValue(World.Current, _ => new());

        /// <summary>All texts are in the new language by then.</summary>
        public static event HandleOnLanguageChanged OnLanguageChanged { add => Now.Changed += value; remove => Now.Changed -= value; }

        /// <summary>Starts the texts of the game.</summary>
        /// <param name="folder">Holds the game's content.</param>
        /// <param name="language">In place of what the player has chosen.</param>
        /// <param name="english">Texts that were read meanwhile.</param>
        public static void Init(string folder, string? language = null, TermTable? english = null)
        {
            (Now.Folder, Now.IsGiven) = (folder, language != null);
            var code = language ?? GetCurrentSupportedLanguageCode();
            Start(code == english?.Language ? english : Read(code) ?? english ?? ContentTexts.Read(folder));
            // What the device spoke at first stays, whatever it speaks later.
            if (language == null) Preferences.Set(SavedLanguageKey, Terms.Language);
        }

        /// <summary>Whoever started the game has named the language: that of the account waits for the next start.</summary>
        public static bool IsGiven => Now.IsGiven;

        /// <summary>The saved one need not be among those on offer.</summary>
        public static string GetCurrentSupportedLanguageCode() => Preferences.Get(SavedLanguageKey) is { Length: > 0 } saved ? saved : GetDeviceDefaultLanguageCode();

        public static bool IsCurrentLanguageDeviceDefault() => GetDeviceDefaultLanguageCode() == Terms.Language;
        public static List<string> GetSupportedLanguageCodes() => GetSupportedLanguages().ConvertAll(language => language.LanguageCode);
        public static List<SupportedLanguage> GetSupportedLanguages() => Now.Languages ??= ContentTexts.ReadManifest(Now.Folder).GetIngameLanguages();
        public static string GetTermsOfServiceUrl() => (Current() ?? Current(ContentTexts.English))?.TermsOfServiceUrl ?? "";
        public static string GetPrivacyPolicyUrl() => (Current() ?? Current(ContentTexts.English))?.PrivacyPolicyUrl ?? "";
        public static string GetCurrentSupportedLanguageCodeForSupportUrl() => (Current() ?? GetSupportedLanguages().FirstOrDefault())?.LanguageCodeForSupportUrl ?? ContentTexts.English;

        /// <summary>At once. A language whose texts cannot be read changes nothing.</summary>
        /// <param name="onFinished">Is called in any case.</param>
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

        /// <summary>"Tap[PC]Click" reads "Tap" on phones. Here all texts have the words for desktops.</summary>
        public static void PostProcessLanguageSource(TermTable languageSource)
        {
            foreach (var (term, text) in languageSource.Texts.Where(it => it.Value.Contains("[PC", StringComparison.OrdinalIgnoreCase)).ToList())
            {
                var chosen = languageSource.Texts[term] = SelectPlatform(text, index: 1);
                if (chosen.Contains("[pc]", StringComparison.Ordinal) || chosen.Contains("[Pc", StringComparison.Ordinal)) Log.Write(LogKind.Error, $"Invalid platform tag in {chosen}");
            }
        }

        /// <returns>The last part where there are fewer.</returns>
        public static string SelectPlatform(string text, int index)
        {
            var parts = text.Split(DesktopTag);
            return parts[Math.Min(index, parts.Length - 1)];
        }

        /// <summary>From now on the texts are those of another folder.</summary>
        /// <returns>Whether they may have changed.</returns>
        internal static bool Follow(string folder)
        {
            if (folder == Now.Folder) return false;
            (Now.Folder, Now.Languages) = (folder, null);
            if (Read(Terms.Language) is { } table) Start(table);
            return true;
        }

        /// <summary>Texts of the same language that were written anew.</summary>
        internal static void Take(TermTable table)
        {
            if (table.Language == Terms.Language) Start(table);
        }

        /// <summary>Exactly one table is there at a time.</summary>
        private static void Start(TermTable table)
        {
            var before = Now.Table;
            Now.Table = table;
            if (before != null) Terms.Release(before);
            Font.Fallbacks.Clear();
            // Content comes from outside, too: it names a font of the game, and no other file.
            if (Current(table.Language)?.FontOverwriteAssetName is { Length: > 0 } font) Font.Fallbacks.Add(Font.Load(Path.GetFileName(font)));
            Terms.Start(table);
            Terms.Language = table.Language;
        }

        private static TermTable? Read(string code)
        {
            try
            {
                // Asking for texts that nobody has written would look like damage, and all content would be written anew.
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
