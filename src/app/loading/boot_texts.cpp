#include "app/loading/boot_texts.h"

#include "app/texts/localization.h"

namespace game {

const BootTexts& BootTexts::Get() { return For(Localization::FirstLanguage()); }
const BootTexts& BootTexts::For(SystemLanguage language) {
    // In the Portuguese of Portugal and in simplified characters, as all that follows.
    static const std::pair<SystemLanguage, BootTexts> texts[] = {
        {SystemLanguage::English,
            {"LOADING", "Error",
                "The date/time of your device might be wrong, please check your system settings. If you choose to continue, you may "
                "experience some issues with the download services.",
                "CONTINUE", "Incorrect time", "Your device time does not match the server time. Please adjust it to play.", "Continue"}},
        {SystemLanguage::Italian,
            {"CARICAMENTO", "Errore",
                "La data/ora del tuo dispositivo sembra essere errata, controlla le impostazioni di data/ora del dispositivo. Alcuni "
                "servizi di download potrebbero avere alcuni problemi se si sceglie di continuare.",
                "PROSEGUI", "Orario errato", "L'orario del tuo dispositivo non corrisponde all'orario del server. Modificalo per giocare.",
                "Continua"}},
        {SystemLanguage::French,
            {"CHARGEMENT", "Erreur",
                "La date et l'heure de votre appareil sont peut-être erronées, veuillez vérifier les paramètres du système. Si vous "
                "choisissez néanmoins de continuer, il se peut que vous rencontriez des problèmes avec les services de téléchargement.",
                "CONTINUER", "Heure incorrecte",
                "L'heure de votre appareil ne correspond pas à l'heure du serveur. Veuillez l'ajuster pour jouer.", "Continuer"}},
        {SystemLanguage::German,
            {"LADEVORGANG", "Fehler",
                "Datum oder Uhrzeit dieses Geräts könnten falsch sein. Bitte prüfe die Einstellungen. Wenn du trotzdem weitermachst, kann "
                "es beim Herunterladen Probleme geben.",
                "Weiter", "Falsche Uhrzeit", "Die Uhr deines Geräts geht anders als die des Servers. Stell sie bitte richtig, um zu spielen.",
                "Weiter"}},
        {SystemLanguage::Spanish,
            {"CARGANDO", "Error",
                "La fecha o la hora de tu dispositivo podrían ser incorrectas. Comprueba los ajustes del sistema. Si continúas, algunas "
                "descargas podrían fallar.",
                "Continuar", "Hora incorrecta", "La hora de tu dispositivo no coincide con la del servidor. Ajústala para jugar.",
                "Continuar"}},
        {SystemLanguage::Portuguese,
            {"A CARREGAR", "Erro",
                "A data ou a hora do teu dispositivo podem estar erradas. Verifica as definições do sistema. Se continuares, as "
                "transferências podem falhar.",
                "Continuar", "Hora incorreta", "A hora do teu dispositivo não corresponde à do servidor. Acerta-a para jogares.",
                "Continuar"}},
        {SystemLanguage::Turkish,
            {"YÜKLENİYOR", "Hata",
                "Cihazının tarihi veya saati yanlış olabilir, lütfen sistem ayarlarını kontrol et. Devam edersen indirmelerde sorun "
                "yaşayabilirsin.",
                "Devam et", "Yanlış saat", "Cihazının saati sunucununkiyle uyuşmuyor. Oynamak için lütfen ayarla.", "Devam"}},
        {SystemLanguage::Polish,
            {"WCZYTYWANIE", "Błąd",
                "Data lub godzina tego urządzenia może być nieprawidłowa. Sprawdź ustawienia systemu. Jeśli przejdziesz dalej, mogą "
                "wystąpić problemy z pobieraniem.",
                "Dalej", "Nieprawidłowa godzina", "Zegar urządzenia nie zgadza się z zegarem serwera. Ustaw go, żeby zagrać.", "Dalej"}},
        {SystemLanguage::Russian,
            {"ЗАГРУЗКА", "Ошибка",
                "На вашем устройстве неверно установлены дата или время. Пожалуйста, проверьте системные настройки. Если вы продолжите, "
                "могут возникнуть проблемы с сервисами загрузки.",
                "Продолжить", "Неверное время", "Время на вашем устройстве не совпадает с временем сервера. Настройте его для игры.",
                "Продолжить"}},
        {SystemLanguage::Japanese,
            {"ロード中", "エラー",
                "お使いのデバイスの日時に誤りがある可能性があります。デバイスのシステム設定をご確認ください。このまま続けると、ダウンロード"
                "時になんらかの問題が発生する可能性があります。",
                "続行", "時刻が正しくありません", "デバイスの時刻がサーバーの時刻と一致しません。プレイするには調整してください。",
                "続行"}},
        {SystemLanguage::Korean,
            {"불러오는 중", "오류",
                "기기의 날짜/시간이 틀릴 수 있습니다. 시스템 설정을 확인하십시오. 계속을 선택하면 다운로드 서비스에 문제가 발생할 수 "
                "있습니다.",
                "계속", "잘못된 시간", "기기 시간이 서버 시간과 일치하지 않습니다. 플레이하려면 조정해 주세요.", "계속"}},
        {SystemLanguage::Chinese,
            {"正在加载", "错误", "此设备的日期或时间可能不正确，请检查系统设置。如果继续，下载可能会出问题。", "继续", "时间不正确",
                "设备时间与服务器时间不符，请调整后再玩。", "继续"}},
    };
    if (language == SystemLanguage::ChineseSimplified || language == SystemLanguage::ChineseTraditional) language = SystemLanguage::Chinese;
    for (auto& [known, text] : texts) if (known == language) return text;
    return texts[0].second;
}

}  // namespace game
