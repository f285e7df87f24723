using System.Globalization;
using System.Text.Json;

namespace Engine;

/// <summary>Small values that outlive the program, once <see cref="KeepIn"/> has said where to save them. Until then they live as long as the world.</summary>
public static class Preferences
{
    private static Store Now => World.Current.Part<Store>();

    /// <summary>Loads the values that an earlier run saved in the file, and saves there from now on. A file that can't be read is put aside.</summary>
    public static void KeepIn(string file) => Now.Load(file, isKept: true);

    /// <summary>Starts with the values of a file without ever writing to it.</summary>
    public static void BeginWith(string file) => Now.Load(file, isKept: false);

    public static string? Get(string key) => Now.Values.GetValueOrDefault(key);
    public static int GetInt(string key, int or = 0) => int.TryParse(Get(key), CultureInfo.InvariantCulture, out int value) ? value : or;
    public static float GetFloat(string key, float or = 0) => float.TryParse(Get(key), CultureInfo.InvariantCulture, out float value) ? value : or;

    /// <summary>Sets a value; null removes it.</summary>
    public static void Set(string key, string? value) => Now.Set(key, value);
    public static void DeleteAll() => Now.Clear();

    /// <summary>Saves now. It also happens when the program ends.</summary>
    public static void Save() => Now.Save();

    private sealed class Store : IDisposable
    {
        public readonly Dictionary<string, string> Values = [];
        private string? _file;
        private bool _changed;

        public void Set(string key, string? value)
        {
            if (Values.GetValueOrDefault(key) == value)
                return;
            _changed = true;
            if (value is null)
                Values.Remove(key);
            else
                Values[key] = value;
        }

        public void Clear()
        {
            _changed |= Values.Count > 0;
            Values.Clear();
        }

        public void Load(string from, bool isKept)
        {
            Save();
            _file = isKept ? from : null;
            Values.Clear();
            _changed = false;
            try
            {
                if (!File.Exists(from))
                    return;
                try
                {
                    foreach (var (key, value) in JsonSerializer.Deserialize<Dictionary<string, string>>(File.ReadAllBytes(from)) ?? [])
                        Values[key] = value;
                }
                catch (JsonException e)
                {
                    File.Move(from, from + ".damaged", true);
                    Log.Write(LogKind.Error, $"The settings in {from} are damaged and start anew; the old file is kept as {from}.damaged. {e.Message}");
                }
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                Log.Write(LogKind.Error, $"The settings in {from} cannot be read and are not saved in this run: {e.Message}");
                _file = null;
            }
        }

        public void Save()
        {
            if (_file is null || !_changed)
                return;
            try
            {
                if (Path.GetDirectoryName(_file) is { Length: > 0 } folder)
                    Directory.CreateDirectory(folder);
                // The file is written beside the old one and then takes its place, so that a crash leaves the old one whole.
                File.WriteAllBytes(_file + ".new", JsonSerializer.SerializeToUtf8Bytes(Values));
                File.Move(_file + ".new", _file, true);
                _changed = false;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                Log.Write(LogKind.Error, $"The settings cannot be saved in {_file}: {e.Message}");
            }
        }

        public void Dispose() => Save();
    }
}
