using System.Runtime.InteropServices;

namespace Engine;

/// <summary>The language and country that the device is set to, such as "en_GB" and "GB".</summary>
/// <remarks>The program runs in one culture everywhere, so the platform's own has to be asked for.</remarks>
public static class LanguageHelper
{
    private static string? _countryCode;
    private static string? _localeString;

    /// <summary>The country as two letters; empty when the device names none.</summary>
    public static string Get2LetterCountryCode() => _countryCode ??= GetCountry(GetLocale());

    public static string GetLocale() => _localeString ??= GetAndroidLocale();

    public static string GetAndroidLocale() => Normalize(
        OperatingSystem.IsWindows() ? WindowsLocale() : First("LC_ALL", "LC_MESSAGES", "LANG"));

    /// <summary>The locale in one form: "de_AT.UTF-8@euro" and "de-AT" become "de_AT". A missing locale, and "C", become "en".</summary>
    internal static string Normalize(string? locale)
    {
        var name = (locale ?? "").Split('.', '@')[0].Replace('-', '_');
        return name is "" or "C" or "POSIX" ? "en" : name;
    }

    /// <summary>The country in a locale. A script may stand before it, as in "zh_Hans_CN".</summary>
    internal static string GetCountry(string locale) => locale.Split('_').Skip(1).FirstOrDefault(part => part.Length == 2) ?? "";

    private static string? First(params string[] variables) =>
        variables.Select(Environment.GetEnvironmentVariable).FirstOrDefault(value => !string.IsNullOrEmpty(value));

    private static string WindowsLocale()
    {
        var name = new char[85];
        var length = GetUserDefaultLocaleName(name, name.Length);
        return new string(name, 0, Math.Max(0, length - 1));
    }

    [DllImport("kernel32.dll", CharSet = CharSet.Unicode, ExactSpelling = true)]
    private static extern int GetUserDefaultLocaleName([Out] char[] name, int size);
}
