using System.Security.Cryptography;
using System.Text;
using Newtonsoft.Json;

namespace KalnCore;

/// <summary>Keeps small secrets of the account away from everything that is logged or sent with reports.</summary>
public interface ISecureStore
{
    string? Get(string key);

    /// <summary>Sets a secret; null removes it.</summary>
    void Set(string key, string? value);
}

/// <summary>
/// Keeps secrets in a file that only the user can read. They are encrypted with a key from another folder, so that a copy of the player's saved files, as in a backup, opens nothing.
/// </summary>
/// <param name="filename">Relative to the data folder.</param>
public sealed class PrivateFileStore(string filename) : ISecureStore
{
    private readonly Dictionary<string, string> _secrets = Load(filename);

    /// <summary>Secrets that can't be read are dropped with a warning: the game starts without them.</summary>
    private static Dictionary<string, string> Load(string filename)
    {
        try
        {
            return SaveLoad.LoadJson<Dictionary<string, string>>(filename) ?? [];
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogWarning($"Error reading file {filename}: {e.Message}");
            return [];
        }
    }

    public string? Get(string key) => DeviceSeal.Open(_secrets.GetValueOrDefault(key), key);

    public void Set(string key, string? value)
    {
        if (value == null || DeviceSeal.Close(value, key) is not { } closed) _secrets.Remove(key);
        else _secrets[key] = closed;
        try
        {
            AtomicFile.Write(SaveLoad.fullFilenameResolver.GetFullFilename(filename), stream =>
            {
                using StreamWriter writer = new(stream, leaveOpen: true);
                writer.Write(JsonConvert.SerializeObject(_secrets));
            }, isPrivate: true);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogWarning($"Error saving file {filename}: {e.Message}");
        }
    }
}

/// <summary>Encrypts texts for this device. Somebody who can read all files of the user can decrypt them as well.</summary>
internal static class DeviceSeal
{
    private const string KeyFile = "device.key", Mark = "sealed:";
    private const int KeySize = 32;

    private static string KeyPath => Path.Combine(PathHelper.GetCacheDataPath(), KeyFile);

    /// <param name="name">The text can only be opened with the same name.</param>
    /// <returns>None where no key can be made: the text had better not be saved then.</returns>
    public static string? Close(string text, string name)
    {
        if ((ReadKey() ?? MakeKey()) is not { } key) return null;
        int nonce = AesGcm.NonceByteSizes.MaxSize, tag = AesGcm.TagByteSizes.MaxSize;
        byte[] bytes = Encoding.UTF8.GetBytes(text), closed = new byte[nonce + tag + bytes.Length];
        RandomNumberGenerator.Fill(closed.AsSpan(0, nonce));
        using AesGcm seal = new(key, tag);
        seal.Encrypt(closed.AsSpan(0, nonce), bytes, closed.AsSpan(nonce + tag), closed.AsSpan(nonce, tag), Encoding.UTF8.GetBytes(name));
        return Mark + Convert.ToBase64String(closed);
    }

    /// <summary>Opens an encrypted text. Older files hold plain texts, which are returned as they are.</summary>
    /// <returns>None for a text that was encrypted on another device.</returns>
    public static string? Open(string? text, string name)
    {
        if (text?.StartsWith(Mark, StringComparison.Ordinal) != true) return text;
        int nonce = AesGcm.NonceByteSizes.MaxSize, tag = AesGcm.TagByteSizes.MaxSize;
        try
        {
            var closed = Convert.FromBase64String(text[Mark.Length..]).AsSpan();
            if (closed.Length < nonce + tag || ReadKey() is not { } key) return null;
            var bytes = new byte[closed.Length - nonce - tag];
            using AesGcm seal = new(key, tag);
            seal.Decrypt(closed[..nonce], closed[(nonce + tag)..], closed.Slice(nonce, tag), bytes, Encoding.UTF8.GetBytes(name));
            return Encoding.UTF8.GetString(bytes);
        }
        catch (Exception e) when (e is CryptographicException or FormatException)
        {
            QMLogger.LogWarning($"{name} was sealed elsewhere and counts as missing");
            return null;
        }
    }

    private static byte[]? ReadKey()
    {
        try
        {
            return File.Exists(KeyPath) && File.ReadAllBytes(KeyPath) is { Length: KeySize } key ? key : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogWarning($"{KeyFile} cannot be read: {e.Message}");
            return null;
        }
    }

    private static byte[]? MakeKey()
    {
        var key = RandomNumberGenerator.GetBytes(KeySize);
        try
        {
            AtomicFile.Write(KeyPath, stream => stream.Write(key), isPrivate: true);
            return key;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            QMLogger.LogWarning($"{KeyFile} cannot be written: {e.Message}");
            return null;
        }
    }
}
